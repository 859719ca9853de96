import type {AlertButton} from 'react-native';

const TEXT =
  'It seems you denied the access for microphone earlier, To enable access tap Settings and turn on Microphone';

test.each([
  ['ios', TEXT, ''],
  ['android', '', TEXT],
])("the alert for a denied permission opens the system's settings on %s", (os, title, message) => {
  const alert = jest.fn<void, [string, string, AlertButton[]]>();
  const openSettings = jest.fn();
  jest.resetModules(); // the module reads the platform only once
  const {Alert, Linking, Platform} = require('react-native');
  Platform.OS = os;
  Alert.alert = alert;
  Linking.openSettings = openSettings;
  require('./permissionsAlert').showPermissionsAlert('microphone', 'Microphone');

  const [shownTitle, shownMessage, [cancel, settings]] = alert.mock.calls[0];
  expect([shownTitle, shownMessage, cancel.text, settings.text]).toEqual([
    title,
    message,
    'Cancel',
    'Settings',
  ]);
  cancel.onPress?.();
  expect(openSettings).not.toHaveBeenCalled();
  settings.onPress?.();
  expect(openSettings).toHaveBeenCalledTimes(1);
});
