import {isFoundIn} from './textSearch';

test.each([
  ['mira lindholm ', 'Mira Lindholm', true],
  ['R&D', 'R&amp;D rooms', true],
  ['"all', 'For &quot;All&#39;s well&quot;', true],
  ['amp', 'R&amp;D rooms', false],
  ['x', null, false],
])('the search "%s" finds "%s": %s', (search, text, isFound) =>
  expect(isFoundIn(search, text)).toBe(isFound),
);
