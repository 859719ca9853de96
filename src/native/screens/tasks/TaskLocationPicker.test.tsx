import {act, fireEvent, render, screen} from '@testing-library/react-native';
import {createRef} from 'react';
import {workspaceOps} from '@/database/operations';
import {openApp, type TestApp} from '../../../../test/app';
import {TaskLocationPicker, type TaskLocationPickerHandle} from './TaskLocationPicker';

let app: TestApp;
beforeAll(async () => {
  app = await openApp();
});
afterAll(() => app.close());

test('the search finds a workspace in small letters, as phone keyboards write them', async () => {
  await workspaceOps.upsertWorkspaces(
    ['Marketing', 'Sales'].map((name, at) => ({id: `w${at}`, name, isMember: true})),
  );
  const picker = createRef<TaskLocationPickerHandle>();
  render(<TaskLocationPicker ref={picker} setTaskWorkspace={() => {}} />);
  act(() => picker.current!.openModal());
  await screen.findByText('Sales');
  fireEvent.changeText(screen.getByPlaceholderText('Search...'), 'market ');
  screen.getByText('Marketing');
  expect(screen.queryByText('Sales')).toBeNull();
});
