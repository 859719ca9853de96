import {openSqlite} from '@/platform/sqlite';

// Deletes many rows all over a database file. A page that is reloaded meanwhile must not find the file
// damaged.
const ROWS = 20_000;
const DELETED = 1200;

async function beginDeleting() {
  const file = await openSqlite('long write');
  const tables = await file.query(`select 1 from sqlite_master where name = 'notes'`, []);
  if (!tables.length) {
    await file.script('create table notes (id primary key, word, text); create index words on notes (word)');
    const rows = Array.from({length: ROWS}, (_, at) => `r${at}`);
    const sql = 'insert into notes select value, hex(randomblob(10)), hex(randomblob(200)) from json_each(?)';
    await file.batch([[sql, [[JSON.stringify(rows)]]]]);
  }
  const [{integrity_check: state}] = await file.query('pragma integrity_check', []);
  const ids = Array.from({length: DELETED}, (_, at) => [`r${at * 16}`]);
  void file.batch([['delete from notes where id is ?', ids]]);
  return state;
}

Object.assign(globalThis, {stateOfFile: beginDeleting()});
