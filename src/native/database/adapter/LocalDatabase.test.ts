import * as sqlite from '@/platform/sqlite';
import type {SqliteFile} from '@/platform/sqliteFile';
import {getDatabase, type Messages} from '@/database';
import {databaseCases} from '../../../../e2e/database/cases';

test.each(databaseCases)('%s', (_, run) => run());

/** A database with one message, and the file beneath it. */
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

test('a file that turns out to be damaged is replaced by an empty one, which is told and goes on in use', async () => {
  const {database, add, ids, file} = await withMessage('damaged');
  const told = jest.fn();
  database.replaced.subscribe(told);
  file.query = failing('Error code 11: database disk image is malformed');
  expect(await ids()).toEqual([]);
  expect(told).toHaveBeenCalledTimes(1);
  await add('after');
  expect(await ids()).toEqual(['after']);
});

test('what others wrote wrongly, and a full disk, damage no file', async () => {
  const {ids, file} = await withMessage('whole');
  const {query} = file;
  for (const text of ['malformed JSON', 'database or disk is full']) {
    file.query = failing(text);
    await expect(ids()).rejects.toThrow(text);
  }
  file.query = query;
  expect(await ids()).toEqual(['before']);
});

test('a database that takes no writes any more is emptied all the same', async () => {
  const {database, ids, file} = await withMessage('full');
  file.batch = failing('database or disk is full');
  await database.abandon();
  expect(await ids()).toEqual([]);
});
