import {renderHook} from '@testing-library/react-native';
import type {TextInput} from 'react-native';
import {focusedField} from '@/platform/focusedField';
import {useFirstFocus} from './useFirstFocus';

jest.mock('@/platform/focusedField');

test.each([
  ['no field', undefined, undefined, 1],
  ['still a field of the previous screen', 'e-mail', 'e-mail', 1],
  ['another field that the user has tapped', 'e-mail', 'password', 0],
])(
  'if the focus is in %s (before: %s, now: %s), the first field is focused %i times',
  (_, before, now, times) => {
    jest.useFakeTimers();
    const focus = jest.fn();
    jest.mocked(focusedField).mockReturnValue(before);
    renderHook(() => useFirstFocus({current: {focus} as unknown as TextInput}));
    jest.mocked(focusedField).mockReturnValue(now);
    jest.runAllTimers();
    expect(focus).toHaveBeenCalledTimes(times);
  },
);
