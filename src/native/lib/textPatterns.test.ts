import {textPatterns} from './textPatterns';

test.each([
  ['see https://ops.zolva.test/a/b?c=1 now', ['https://ops.zolva.test/a/b?c=1']],
  ['plan.pdf or zolva.test/home', ['plan.pdf', 'zolva.test/home']],
  ['WWW.ZOLVA.TEST and a.co', null],
])('links in "%s"', (text, links) => {
  expect(text.match(textPatterns.url_regex)).toEqual(links);
});

test.each([
  ['hi @Ann-b and @', ['@Ann-b', '@']],
  ['ann@zolva.test', null],
])('mentions in "%s"', (text, mentions) => {
  expect(text.match(textPatterns.mentions_pattern)).toEqual(mentions);
});

test('what ends a mention, asked again and again', () => {
  const ends = [' ', '7', ',', '@', 'z', '_'].map(character => textPatterns.spaceCheck.test(character));
  expect(ends).toEqual([true, true, true, false, false, false]);
});

test.each([
  ['https://www.zolva.test/a', 'www.zolva.test'],
  ['http://localhost:4000/a', 'localhost'],
  ['zolva.test', null],
])('the host of %s', (address, host) => {
  expect(textPatterns.getHostName(address)).toBe(host);
});
