import {fireEvent, render, screen} from '@testing-library/react-native';
import {Text} from 'react-native';
import {SpokenArea} from './SpokenArea';

jest.mock('@/platform/flags', () => ({isIOS: false, isAndroid: true, isWeb: false}));

test.each([
  // iOS reports a double tap with an event of its own, Android as an action.
  ['iOS', true, ['Options'], 'accessibilityTap', undefined],
  ['Android', false, ['Open', 'Options'], 'accessibilityAction', {nativeEvent: {actionName: 'activate'}}],
])('on %s, a double tap opens the item, and the menu has the options', (_, isIOS, menu, event, data) => {
  Object.assign(jest.requireMock('@/platform/flags'), {isIOS, isAndroid: !isIOS});
  const acts = {activate: jest.fn(), longpress: jest.fn()};
  render(
    <SpokenArea
      label="Item"
      actions={[
        {name: 'activate', label: 'Open', act: acts.activate},
        {name: 'longpress', label: 'Options', act: acts.longpress},
      ]}
    >
      <Text>Hello</Text>
    </SpokenArea>,
  );
  const area = screen.getByLabelText('Item');
  expect(area.props.accessibilityActions.map(({label}: {label: string}) => label)).toEqual(menu);
  fireEvent(area, event, data);
  expect(acts.activate).toHaveBeenCalledTimes(1);
  fireEvent(area, 'accessibilityAction', {nativeEvent: {actionName: 'longpress'}});
  expect(acts.longpress).toHaveBeenCalledTimes(1);
});
