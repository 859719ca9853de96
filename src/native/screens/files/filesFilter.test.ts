import {boardFilesFilter, emptyForm, type FilterForm} from './filesFilter';

const size = {min: 0, max: 1024};

test.each<[string, Partial<FilterForm>, object]>([
  ['nothing', {}, {size}],
  ['a kind', {defaultType: 'Attachment'}, {size, type: 'attachment'}],
  ['a size', {minValue: 10, maxValue: 200}, {size: {min: 10, max: 200}}],
  ['a person', {fromUserId: 'u1', fromUserName: 'Ann Lee'}, {size, name: 'Ann Lee', from: 'u1'}],
  ['one day', {afterdate: '05/03/2026'}, {size}],
  [
    'two days',
    {afterdate: '05/03/2026', beforeDate: '13/03/2026'},
    {size, date: {from: new Date(2026, 2, 5), to: new Date(2026, 2, 13)}},
  ],
])('choosing %s asks for it alone', (_, chosen, asked) =>
  expect(boardFilesFilter({...emptyForm, ...chosen})).toEqual(asked),
);
