import * as sqlite from '@/platform/sqlite';
import type {SqliteFile} from '@/platform/sqliteFile';
import {getDatabase, type Messages} from '@/database';
import {databaseCases} from '../../../../e2e/database/cases';

test.each(databaseCases)('%s', (_, run) => run());

/** Returns a database that holds one message, and its SQLite file. */
async function withMessage(user: string) {
  const open = jest.spyOn(sqlite, 'openSqlite');
  const database = getDatabase(user);
  const add = (id: string) =>
    database.write(() => database.get('Messages').create(record => void (record._raw.id = id)));
  await add('before');
  const file: SqliteFile = open.mock.results[0].value;
  open.mockRestore();
  const ids = () => database.get<Messages>('Messages').query().fetchIds();
  return {database, add, ids, file};
}
const failing = (text: string) => () => {
  throw new Error(text);
};

test('a damaged file is replaced by an empty one that can be used at once', async () => {
  const {database, add, ids, file} = await withMessage('damaged');
  const onReplaced = jest.fn();
  database.replaced.subscribe(onReplaced);
  file.query = failing('Error code 11: database disk image is malformed');
  expect(await ids()).toEqual([]);
  expect(onReplaced).toHaveBeenCalledTimes(1);
  await add('after');
  expect(await ids()).toEqual(['after']);
});

test('invalid JSON or a full disk does not make the app replace the file', async () => {
  const {ids, file} = await withMessage('whole');
  const {query} = file;
  for (const text of ['malformed JSON', 'database or disk is full']) {
    file.query = failing(text);
    await expect(ids()).rejects.toThrow(text);
  }
  file.query = query;
  expect(await ids()).toEqual(['before']);
});

test('a database can be emptied even if nothing can be written to it', async () => {
  const {database, ids, file} = await withMessage('full');
  file.batch = failing('database or disk is full');
  await database.abandon();
  expect(await ids()).toEqual([]);
});

test('tables that could not be created on a full disk are created later, and reading works without indexes', async () => {
  const file = sqlite.openSqlite('');
  const open = jest.spyOn(sqlite, 'openSqlite').mockReturnValue(file);
  const {script} = file;
  const fail = failing('database or disk is full');
  const messages = getDatabase('late').get<Messages>('Messages').query();
  file.script = fail;
  await expect(messages.fetchIds()).rejects.toThrow('database or disk is full');
  file.script = sql => (sql.includes('index if not exists "by_') ? fail() : script(sql));
  expect(await messages.fetchIds()).toEqual([]);
  expect(open).toHaveBeenCalledTimes(1);
  open.mockRestore();
});
