import {NavigationContext} from '@react-navigation/native';
import {render, screen, waitFor} from '@testing-library/react-native';
import {Provider} from 'react-redux';
import {store} from '@/store/store';
import {AppUpdateDialog} from './AppUpdateDialog';

test.each([
  [false, false],
  [true, true],
])(
  'while a chat covers the main screen, an update (required: %s) is shown: %s',
  async (mandatory, isShown) => {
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
    expect(!!screen.queryByText('New version')).toBe(isShown);
    show();
    await waitFor(() => screen.getByText('New version'));
  },
);
