import {safeFileName} from './filePaths';

test.each([
  ['../a/b.pdf', '.._a_b.pdf'],
  ['..', '_'],
  ['', '_'],
  ['50%25 off?.txt', '50_25 off_.txt'],
  ['Über uns.pdf', 'Über uns.pdf'],
  [`${'报'.repeat(200)}.pdf`, `${'报'.repeat(56)}.pdf`],
])('a file with the name "%s" is stored as "%s"', (name, stored) => {
  expect(safeFileName(name)).toBe(stored);
});
