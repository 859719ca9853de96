import {NavigationContainer} from '@react-navigation/native';
import {act, render, screen} from '@testing-library/react-native';
import {Provider} from 'react-redux';
import {navigationRef} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {profileActionTypes} from '@/store/actions/profile';
import {store} from '@/store/store';
import {MainDrawerNavigator} from './MainDrawerNavigator';

jest.mock('./drawer/DrawerContent', () => ({DrawerContent: () => null}));
jest.mock('./main/MainTabs', () => ({MainTabs: () => null}));
jest.mock('./main/FloatingMenu', () => ({FloatingMenu: () => null}));

test('an update is also offered while another screen covers the tabs, such as after a tap on a notification', async () => {
  const dispatch = jest.spyOn(store, 'dispatch').mockImplementation(action => action);
  render(
    <Provider store={store}>
      <NavigationContainer ref={navigationRef}>
        <MainDrawerNavigator />
      </NavigationContainer>
    </Provider>,
  );
  await act(async () => navigationRef.current?.navigate(ROUTE_NAMES.NEW_WORKSPACE));
  const actions: any[] = dispatch.mock.calls.map(([action]) => action);
  const request = actions.find(({type}) => type === profileActionTypes.ZOLVA_APP_UPDATE);
  act(() => request.updateStatus({update: true, title: 'New version', mandatory: true}));
  screen.getByText('New version');
});
