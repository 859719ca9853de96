import {changedCells, maskMoney, recordEdit, type Edits, type TableColumn} from './columns';

const column = (id: string, type: string): TableColumn => ({id, type, name: id});

test("a number cell accepts only digits, and empty cells aren't sent", () => {
  const number = column('n', 'number');
  let edits: Edits = [];
  for (const text of ['4', '42', '42a', '-42', '4.2', '']) edits = recordEdit(edits, 2, text, number);
  expect(changedCells(edits)).toEqual({n: '42'});
  edits = recordEdit(edits, 0, false, column('done', 'checkbox'));
  expect(changedCells(recordEdit(edits, 1, '', column('t', 'text')))).toEqual({n: '42', done: false});
  expect(changedCells(recordEdit([], 1, '', column('t', 'text')))).toBeUndefined();
});

test.each([
  ['5', '$0,05'],
  ['$0,057', '$0,57'],
  ['$1.234,567', '$12.345,67'],
  ['$0,0', '$0,00'],
  ['1234567890', '$12.345.678,90'],
])('the amount %s is shown as %s', (typed, shown) => expect(maskMoney(typed)).toBe(shown));
