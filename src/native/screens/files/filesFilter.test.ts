import {startOfTomorrow} from 'date-fns/startOfTomorrow';
import {boardFilesFilter, emptyFilter, type FilterForm} from './filesFilter';

const day = (dayOfMonth: number) => new Date(2026, 2, dayOfMonth);

test.each<[string, Partial<FilterForm>, object | undefined]>([
  ['an empty form', {}, undefined],
  ['a type', {defaultType: 'Attachment'}, {type: 'attachment'}],
  ['a size range', {minValue: 10, maxValue: 200}, {size: {min: 10, max: 200}}],
  ['a minimum size', {minValue: 500, maxValue: 1024}, {size: {min: 500, max: 2 ** 30}}],
  ['a person', {fromUserId: 'u1', fromUserName: 'Ann Lee'}, {name: 'Ann Lee', from: 'u1'}],
  ['a single day', {afterdate: '05/03/2026', beforeDate: '05/03/2026'}, {date: {from: day(5), to: day(6)}}],
  ['a first day', {afterdate: '05/03/2026'}, {date: {from: day(5), to: startOfTomorrow()}}],
  ['a last day', {beforeDate: '13/03/2026'}, {date: {from: new Date(0), to: day(14)}}],
])('the request for %s contains only that filter', (_, chosen, asked) =>
  expect(boardFilesFilter({...emptyFilter, ...chosen})).toEqual(asked),
);
