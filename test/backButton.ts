import {act} from '@testing-library/react-native';
import {BackHandler, DeviceEventEmitter} from 'react-native';

/**
 * Simulates an Android phone. Returns a function that presses its back button, and resolves to false if the
 * press closed the app. Jest would load React Native's `BackHandler` for iOS, which does nothing.
 */
export function androidBackButton() {
  const android = jest.requireActual('react-native/Libraries/Utilities/BackHandler.android').default;
  jest.spyOn(BackHandler, 'addEventListener').mockImplementation(android.addEventListener);
  const exit = jest.spyOn(android, 'exitApp').mockReturnValue(undefined);
  return async () => {
    exit.mockClear();
    await act(async () => void DeviceEventEmitter.emit('hardwareBackPress'));
    return exit.mock.calls.length === 0;
  };
}
