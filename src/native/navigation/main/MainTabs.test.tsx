import {createNavigationContainerRef, NavigationContainer} from '@react-navigation/native';
import {act, render, screen} from '@testing-library/react-native';
import {SafeAreaView} from 'react-native-safe-area-context';
import {Provider} from 'react-redux';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {store} from '@/store/store';
import {openApp, type TestApp} from '../../../../test/app';
import {MainTabs} from './MainTabs';

jest.mock('@/platform/speechRecognition', () => ({}));

let app: TestApp;
beforeAll(async () => {
  app = await openApp();
});
afterAll(() => app.close());

test("the screens in the tabs don't leave space for the phone's bars, because the main screen does", async () => {
  const container = createNavigationContainerRef<any>();
  render(
    <Provider store={store}>
      <NavigationContainer ref={container}>
        <MainTabs />
      </NavigationContainer>
    </Provider>,
  );
  for (const name of [
    ROUTE_NAMES.MESSAGES,
    ROUTE_NAMES.MESSAGES_DISCUSSION_ROOMS,
    ROUTE_NAMES.Workspaces,
    ROUTE_NAMES.EVENTS,
    ROUTE_NAMES.PROFILE,
    ROUTE_NAMES.MANAGE_ACCOUNTS_SCREEN,
  ]) {
    await act(async () => container.navigate(name));
    // The first screen of the tab "Workspaces" has another name.
    expect([name, ROUTE_NAMES.WORKSPACE_LIST]).toContain(container.getCurrentRoute()?.name);
    expect(screen.UNSAFE_queryAllByType(SafeAreaView)).toHaveLength(0);
  }
});
