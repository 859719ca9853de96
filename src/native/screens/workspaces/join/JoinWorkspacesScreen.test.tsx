import {render, screen, waitFor} from '@testing-library/react-native';
import {Provider} from 'react-redux';
import {store} from '@/store/store';
import {openApp, type TestApp} from '../../../../../test/app';
import {JoinWorkspacesScreen} from './JoinWorkspacesScreen';

let app: TestApp;
beforeAll(async () => {
  app = await openApp();
});
afterAll(() => app.close());

test('the list loads again after a second one on top of it was closed', async () => {
  const open = (screens: string[]) => (
    <Provider store={store}>
      {screens.map(key => (
        <JoinWorkspacesScreen key={key} navigation={{}} />
      ))}
    </Provider>
  );
  const offers = () => screen.queryAllByRole('button', {name: /^(Join|Request) /});
  render(open(['beneath', 'above']));
  await waitFor(() => expect(offers()).not.toHaveLength(0));
  screen.rerender(open(['beneath']));
  expect(offers()).toHaveLength(0);
  await waitFor(() => expect(offers()).not.toHaveLength(0));
});
