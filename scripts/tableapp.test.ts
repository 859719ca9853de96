/** @jest-environment node */
import {readFileSync} from 'node:fs';
import {buildPage, PAGE} from './tableapp';

test('the committed page for tables and documents is built from its current sources', () => {
  // If this fails, run: npx tsx scripts/tableapp.ts
  expect(readFileSync(PAGE, 'utf8')).toBe(buildPage());
});
