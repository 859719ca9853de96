import {shownAccounts} from './shownAccounts';

const accounts = ['Harbour', 'Northwind', 'Orchard', 'North Shore', undefined].map((name, index) => ({
  accountId: String(index),
  name,
}));

test.each<[string, number, string, boolean, string, number]>([
  ['three teams are all shown', 3, '', true, '012', 0],
  ['a fourth team is hidden', 4, '', true, '012', 1],
  ['"View more" shows all teams', 4, ' ', false, '0123', 1],
  ['a search also finds hidden teams', 5, ' NORTH', true, '13', 0],
  ['a search without a match shows nothing', 5, 'x', false, '', 0],
])('%s', (_, count, text, isShort, ids, hiddenCount) => {
  const found = shownAccounts(accounts.slice(0, count), text, isShort);
  expect([found.shown.map(({accountId}) => accountId).join(''), found.hiddenCount]).toEqual([
    ids,
    hiddenCount,
  ]);
});
