const JOINER = '\u200d';
const AS_PICTURE = '\ufe0f';

/**
 * Whether a code point is added to an emoji without a joiner. This is the case for skin tones, the letters of
 * flags, keycaps and tags.
 */
const isModifier = (point: number) =>
  (point >= 0x1f3fb && point <= 0x1f3ff) ||
  (point >= 0x1f1e6 && point <= 0x1f1ff) ||
  (point >= 0xe0020 && point <= 0xe007f) ||
  point === 0x20e3;

/**
 * Converts an emoji code such as "1f6b5-2642", which contains no joiners, to the emoji. Returns an empty
 * string for an invalid code.
 */
export function emojiText(code: string): string {
  const points = code.split('-').map(part => (/^[0-9a-f]{2,6}$/i.test(part) ? parseInt(part, 16) : NaN));
  if (!points.every(point => point <= 0x10ffff)) return '';
  return points
    .filter(point => point !== 0x200d && point !== 0xfe0f)
    .map((point, i) => {
      const character = String.fromCodePoint(point);
      if (isModifier(point)) return character;
      const next = points[i + 1];
      return `${i > 0 ? JOINER : ''}${character}${next && isModifier(next) && next !== 0x20e3 ? '' : AS_PICTURE}`;
    })
    .join('');
}
