/**
 * Returns the `maxLength` of an input that contains `text`. A text that was written elsewhere can already be
 * longer. Then there is no limit, because Android would cut the text, and iOS would block typing and
 * deleting.
 */
export const inputMaxLength = (text: string, maxLength: number) =>
  text.length > maxLength ? undefined : maxLength;
