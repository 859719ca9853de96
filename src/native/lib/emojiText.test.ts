import {emojiText} from './emojiText';

test.each([
  ['1f9a3', '🦣\ufe0f'],
  ['2600', '☀️'],
  ['1f6b5-2642', '🚵\ufe0f‍♂️'],
  ['1f44d-1f3fd', '👍🏽'],
  ['1f1ef-1f1f5', '🇯🇵'],
  ['0031-20e3', '1️⃣'],
  ['smile', ''],
  ['ffffff', ''],
])('the code %s gives the emoji "%s"', (code, text) => expect(emojiText(code)).toBe(text));
