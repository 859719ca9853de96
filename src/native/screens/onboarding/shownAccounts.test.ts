import {shownAccounts} from './shownAccounts';

const accounts = ['Harbour', 'Northwind', 'Orchard', 'North Shore', undefined].map((name, index) => ({
  accountId: String(index),
  name,
}));

test.each<[string, number, string, boolean, string, number]>([
  ['three are few', 3, '', true, '012', 0],
  ['a fourth waits', 4, '', true, '012', 1],
  ['until all are wanted', 4, ' ', false, '0123', 1],
  ['a search finds all', 5, ' NORTH', true, '13', 0],
  ['or nothing', 5, 'x', false, '', 0],
])('%s', (_, count, text, isShort, ids, hiddenCount) => {
  const found = shownAccounts(accounts.slice(0, count), text, isShort);
  expect([found.shown.map(({accountId}) => accountId).join(''), found.hiddenCount]).toEqual([
    ids,
    hiddenCount,
  ]);
});
