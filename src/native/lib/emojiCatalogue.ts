export interface CatalogueEmoji {
  /** The code of the emoji, such as "1f6b5-2642". It is also the file name of its picture. */
  unicode: string;
  category: string;
  character: string;
  /** The keywords for the search, in lower case. */
  words: string;
}

let catalogue: CatalogueEmoji[] | undefined;

const codePoints = (character: string) =>
  Array.from(character, point => point.codePointAt(0)!.toString(16).padStart(4, '0'))
    .filter(code => code !== '200d' && code !== 'fe0f')
    .join('-');

/** Returns all emojis. Loads the table on first use, because it is large. */
const emojiCatalogue = (): CatalogueEmoji[] =>
  (catalogue ??= Object.entries<Record<string, string>>(require('@/assets/emoji.json')).flatMap(
    ([category, emojis]) =>
      Object.entries(emojis).map(([character, words]) => ({
        unicode: codePoints(character),
        category,
        character,
        words,
      })),
  ));

/** Returns the emojis that match a search. Each typed word has to be the start of a keyword. */
export function findEmoji(text: string): CatalogueEmoji[] {
  const wanted = text.trim().toLowerCase().split(/\s+/).filter(Boolean);
  return wanted.length
    ? emojiCatalogue().filter(({words}) => wanted.every(word => ` ${words}`.includes(` ${word}`)))
    : emojiCatalogue();
}
