export interface CatalogueEmoji {
  /** Its code points in lower-case hexadecimal without joiners, joined by "-", as the emoji pictures are named. */
  unicode: string;
  category: string;
  character: string;
  /** What it shows, in lower-case words. */
  words: string;
}

interface Entry {
  group?: number;
  hexcode: string;
  label: string;
  tags?: string[];
  unicode: string;
}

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

let catalogue: CatalogueEmoji[] | undefined;

/** Every emoji, in the order of keyboards. The table is large, so it is read when somebody first looks for one. */
export const emojiCatalogue = (): CatalogueEmoji[] =>
  (catalogue ??= (require('emojibase-data/en/compact.json') as Entry[]).flatMap(
    ({group, hexcode, label, tags = [], unicode}) =>
      // Without a group: the letters that flags are made of.
      group === undefined
        ? []
        : {
            unicode: hexcode.toLowerCase().replace(/-(200d|fe0f)/g, ''),
            category: CATEGORIES[group],
            character: unicode,
            words: `${label} ${tags.join(' ')}`.toLowerCase(),
          },
  ));

/** The emoji that show what was typed: each of its words begins one of theirs. */
export function findEmoji(text: string): CatalogueEmoji[] {
  const wanted = text.trim().toLowerCase().split(/\s+/).filter(Boolean);
  return wanted.length
    ? emojiCatalogue().filter(({words}) => wanted.every(word => ` ${words}`.includes(` ${word}`)))
    : emojiCatalogue();
}
