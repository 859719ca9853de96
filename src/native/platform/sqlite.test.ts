import {existsSync, mkdtempSync, readdirSync, rmSync, writeFileSync} from 'node:fs';
import {tmpdir} from 'node:os';
import {join} from 'node:path';
import {fileURLToPath} from 'node:url';
import {openSqlite} from './sqlite';

const mockKeychain = new Map<string, string>();
jest.mock('expo-crypto', () => ({getRandomBytes: (count: number) => new Uint8Array(count).fill(7)}));
jest.mock('expo-secure-store', () => ({
  getItem: (name: string) => mockKeychain.get(name) ?? null,
  setItem: (name: string, value: string) => mockKeychain.set(name, value),
}));
jest.mock('expo-sqlite', () => ({
  openDatabaseSync: () => ({execSync: () => {}, getFirstSync: () => ({}), closeSync: () => {}}),
}));
jest.mock('expo-file-system', () => ({Directory: mockDirectory}));

function mockDirectory(address: string) {
  const path = fileURLToPath(address);
  const entry = (name: string) => ({name, delete: () => rmSync(join(path, name))});
  return {exists: existsSync(path), list: () => readdirSync(path).map(entry)};
}

test('databases that were restored without their key make room for new ones; with it they stay', () => {
  const folder = mkdtempSync(join(tmpdir(), 'databases '));
  const restore = () =>
    ['default.db', 'default.db-wal', 'u-1.db', 'notes.txt'].forEach(name =>
      writeFileSync(join(folder, name), ''),
    );
  restore();
  openSqlite(`${folder}/default.db`);
  expect(readdirSync(folder)).toEqual(['notes.txt']);
  restore();
  openSqlite(`${folder}/u-1.db`);
  expect(readdirSync(folder)).toHaveLength(4);
});
