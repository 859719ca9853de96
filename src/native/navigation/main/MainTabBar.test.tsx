import {NavigationContainer} from '@react-navigation/native';
import {render, screen} from '@testing-library/react-native';
import {Provider} from 'react-redux';
import {actionTypeGroups} from '@/store/actionTypes';
import {store} from '@/store/store';
import {MainTabs} from './MainTabs';

jest.mock('./SpeechToTextModal', () => ({SpeechToTextModal: () => null}));
jest.mock('../tabStacks', () => new Proxy({}, {get: () => () => null}));
jest.mock('@/components/useStoredRecord', () => ({useStoredRecord: () => ({nAll: 5, nWorkspaces: 0})}));

test('screen readers speak the unread counts of the tabs', () => {
  store.dispatch({type: actionTypeGroups.NOTIFICATIONS_COUNT.SUCCESS, bellCount: 3});
  render(
    <Provider store={store}>
      <NavigationContainer>
        <MainTabs />
      </NavigationContainer>
    </Provider>,
  );
  const spoken = ['Messages', 'Workspaces', 'Vantu'].map(
    name => screen.getByRole('button', {name}).props.accessibilityValue.text,
  );
  expect(spoken).toEqual(['5 unread', undefined, '3 unread']);
});
