import {NavigationContainer} from '@react-navigation/native';
import {createStackNavigator} from '@react-navigation/stack';
import {render, screen} from '@testing-library/react-native';
import {StyleSheet} from 'react-native';
import {SafeAreaInsetsContext} from 'react-native-safe-area-context';
import {Provider} from 'react-redux';
import {store} from '@/store/store';
import {AssistantRootScreen} from './AssistantRootScreen';

jest.mock('@/assistant/AssistantConversationScreen', () => ({AssistantConversationScreen: () => null}));

const Stack = createStackNavigator();

test('on a turned phone, the tabs leave the space for the camera only once, so that they are wide enough to tap', async () => {
  const insets = {top: 0, bottom: 21, left: 59, right: 59};
  render(
    <Provider store={store}>
      <SafeAreaInsetsContext value={insets}>
        <NavigationContainer>
          <Stack.Navigator screenOptions={{headerShown: false}}>
            <Stack.Screen name="Assistant" component={AssistantRootScreen} />
          </Stack.Navigator>
        </NavigationContainer>
      </SafeAreaInsetsContext>
    </Provider>,
  );
  await screen.findByLabelText('Search');
  const paddings = screen.UNSAFE_root.findAll(({type}) => typeof type === 'string').map(
    ({props}) => StyleSheet.flatten(props.style)?.paddingHorizontal,
  );
  expect(paddings).not.toContain(insets.left);
});
