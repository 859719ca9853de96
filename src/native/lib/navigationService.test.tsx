import {NavigationContainer} from '@react-navigation/native';
import {createStackNavigator} from '@react-navigation/stack';
import {act, render} from '@testing-library/react-native';
import * as navigation from './navigationService';

const Stack = createStackNavigator();
const Screen = () => null;

test('code that is no screen navigates once the container is ready', async () => {
  navigation.navigate('Chat');
  expect([navigation.isGoBack(), navigation.getCurrentScreenName()]).toEqual([undefined, undefined]);

  render(
    <NavigationContainer ref={navigation.navigationRef}>
      <Stack.Navigator>
        <Stack.Screen name="Main" component={Screen} />
        <Stack.Screen name="Chat" component={Screen} />
        <Stack.Screen name="Other" component={Screen} />
      </Stack.Navigator>
    </NavigationContainer>,
  );
  act(() => navigation.navigate('Chat'));
  expect(navigation.getCurrentScreenName()).toBe('Main');

  navigation.isReadyRef.current = true;
  act(() => navigation.navigate('Chat'));
  expect(navigation.getCurrentScreenData()).toMatchObject({name: 'Chat', params: {}});

  // What lies beneath is returned to: there is one chat to leave, not two.
  act(() => navigation.navigate('Other'));
  act(() => navigation.navigate('Chat', {board_id: 'b2'}));
  expect(navigation.getCurrentScreenData()).toMatchObject({name: 'Chat', params: {board_id: 'b2'}});
  act(() => navigation.goBack());
  expect(navigation.getCurrentScreenName()).toBe('Main');

  act(() => navigation.navigateAndReset('Chat', {boardId: 'b1'}));
  expect(navigation.getCurrentScreenData()).toMatchObject({name: 'Chat', params: {boardId: 'b1'}});
  expect(navigation.isGoBack()).toBe(false);
});
