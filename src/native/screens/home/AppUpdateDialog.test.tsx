import {NavigationContext} from '@react-navigation/native';
import {render, screen, waitFor} from '@testing-library/react-native';
import {Provider} from 'react-redux';
import {store} from '@/store/store';
import {AppUpdateDialog} from './AppUpdateDialog';

test.each([
  ['an optional update is not shown until the user closes the chat that covers the main screen', false],
  ['a required update is also shown above an open chat', true],
])('%s', async (_, mandatory) => {
  jest.spyOn(store, 'dispatch').mockImplementation((action: any) => {
    action.updateStatus({update: true, title: 'New version', mandatory});
    return action;
  });
  let show = () => {};
  const covered = {
    isFocused: () => false,
    addListener(event: string, listener: () => void) {
      if (event === 'focus') show = listener;
      return () => {};
    },
  };
  render(
    <Provider store={store}>
      <NavigationContext.Provider value={covered as any}>
        <AppUpdateDialog />
      </NavigationContext.Provider>
    </Provider>,
  );
  expect(!!screen.queryByText('New version')).toBe(mandatory);
  show();
  await waitFor(() => screen.getByText('New version'));
});
