import {renderHook} from '@testing-library/react-native';
import type {TextInput} from 'react-native';
import {focusedField} from '@/platform/focusedField';
import {useFirstFocus} from './useFirstFocus';

jest.mock('@/platform/focusedField');

test.each([
  ['nowhere', undefined, undefined, 1],
  ['still in the screen before', 'e-mail', 'e-mail', 1],
  ['where the user has put it meanwhile', 'e-mail', 'password', 0],
])('a first field takes the cursor when it is %s: %s, %s', (_, before, now, times) => {
  jest.useFakeTimers();
  const focus = jest.fn();
  jest.mocked(focusedField).mockReturnValue(before);
  renderHook(() => useFirstFocus({current: {focus} as unknown as TextInput}));
  jest.mocked(focusedField).mockReturnValue(now);
  jest.runAllTimers();
  expect(focus).toHaveBeenCalledTimes(times);
});
