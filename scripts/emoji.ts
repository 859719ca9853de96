// Creates the app's table of emoji, src/native/assets/emoji.json: npx tsx scripts/emoji.ts
// The file is committed, so that building the app doesn't need this script.
import {writeFileSync} from 'node:fs';
import {join} from 'node:path';
import emoji from 'emojibase-data/en/compact.json';

/** The app's category for each group of emojibase, by the number of the group. */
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
  if (group === undefined) continue; // skips the letters that flags consist of
  (table[CATEGORIES[group]] ??= {})[unicode] = `${label} ${tags.join(' ')}`.toLowerCase();
}
writeFileSync(join(__dirname, '../src/native/assets/emoji.json'), `${JSON.stringify(table, null, 1)}\n`);
