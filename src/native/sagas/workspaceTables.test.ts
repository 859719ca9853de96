import {workspaceActions} from '@/store/actions/workspaces';
import {store} from '@/store/store';
import {openApp, trackedCallback, type TestApp} from '../../../test/app';

let app: TestApp;
beforeAll(async () => {
  app = await openApp();
});
afterAll(() => app.close());

test('a row of a table can be edited, and a failure is reported', async () => {
  const table = [...app.server.controls.world.organisation.boards.values()].find(
    ({tables}) => tables.length,
  )!;
  const [{id: tableId, rows, columns}] = table.tables;
  const params = {boardId: table.id, tableId, rowId: String(rows[0].id)};
  const edit = async (column: string) => {
    const edited = trackedCallback();
    store.dispatch(workspaceActions.editTableRow({params, data: {[column]: 'new'}}, edited.callback));
    return edited.args;
  };
  expect(await edit(columns[0].id)).toMatchObject(['success', {[columns[0].id]: 'new'}]);
  expect(await edit('no such column')).toEqual(['fail']);
});
