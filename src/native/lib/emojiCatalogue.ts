export interface CatalogueEmoji {
  /** Its code points in lower-case hexadecimal without joiners, joined by "-", as the emoji pictures are named. */
  unicode: string;
  category: string;
  character: string;
  /** What it shows, in lower-case words. */
  words: string;
}

let catalogue: CatalogueEmoji[] | undefined;

const codePoints = (character: string) =>
  Array.from(character, point => point.codePointAt(0)!.toString(16).padStart(4, '0'))
    .filter(code => code !== '200d' && code !== 'fe0f')
    .join('-');

/** Every emoji, in the order of keyboards. The table is large, so it is read when somebody first looks for one. */
export const emojiCatalogue = (): CatalogueEmoji[] =>
  (catalogue ??= Object.entries<Record<string, string>>(require('@/assets/emoji.json')).flatMap(
    ([category, emojis]) =>
      Object.entries(emojis).map(([character, words]) => ({
        unicode: codePoints(character),
        category,
        character,
        words,
      })),
  ));

/** The emoji that show what was typed: each of its words begins one of theirs. */
export function findEmoji(text: string): CatalogueEmoji[] {
  const wanted = text.trim().toLowerCase().split(/\s+/).filter(Boolean);
  return wanted.length
    ? emojiCatalogue().filter(({words}) => wanted.every(word => ` ${words}`.includes(` ${word}`)))
    : emojiCatalogue();
}
