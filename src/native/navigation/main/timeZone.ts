import {showAlert} from '@/platform/alert';

const deviceZone = () => Intl.DateTimeFormat().resolvedOptions().timeZone ?? '';

/** Offers to take over the device's time zone when the profile names another. */
export function askForTimeZone(
  profile: {workTimeZone?: string} | undefined,
  update: (change: {workTimeZone: string}) => void,
) {
  const zone = deviceZone();
  if (!profile?.workTimeZone || profile.workTimeZone === zone) return;
  showAlert(
    'Time zone change detected!',
    `Plenvo noticed that you have moved from ${profile.workTimeZone} to ${zone}.\nDo you want to update?`,
    [
      {text: 'Update', onPress: () => update({workTimeZone: zone})},
      {text: 'Cancel', style: 'destructive'},
    ],
    {cancelable: true},
  );
}
