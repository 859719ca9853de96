/** Decodes a percent-encoded text. Returns the text unchanged if it isn't encoded. */
export function decoded(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
