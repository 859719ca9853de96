// Builds the app's table of emoji, without what it never reads: npx tsx scripts/emoji.ts
// The result is committed, so that building the app doesn't need this script.
import {writeFileSync} from 'node:fs';
import {join} from 'node:path';
import emoji from 'emojibase-data/en/compact.json';

/** In the order of the table's groups. */
const CATEGORIES = [
  'people',
  'people',
  'modifier',
  'nature',
  'food',
  'travel',
  'activity',
  'objects',
  'symbols',
  'flags',
];

const table: Record<string, Record<string, string>> = {};
for (const {group, label, tags = [], unicode} of emoji) {
  if (group === undefined) continue; // the letters that flags are made of
  (table[CATEGORIES[group]] ??= {})[unicode] = `${label} ${tags.join(' ')}`.toLowerCase();
}
writeFileSync(join(__dirname, '../src/native/assets/emoji.json'), `${JSON.stringify(table, null, 1)}\n`);
