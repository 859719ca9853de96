import {showAlert} from '@/platform/alert';

/** A profile that arrives while the question is open doesn't ask it again. */
let isAsking = false;

const deviceZone = () => Intl.DateTimeFormat().resolvedOptions().timeZone ?? '';

/** Offers to take over the device's time zone when the profile names another. */
export function askForTimeZone(
  profile: {workTimeZone?: string} | undefined,
  update: (change: {workTimeZone: string}) => void,
) {
  const zone = deviceZone();
  if (isAsking || !profile?.workTimeZone || profile.workTimeZone === zone) return;
  const done = () => {
    isAsking = false;
  };
  isAsking = true;
  showAlert(
    'Time zone change detected!',
    `Plenvo noticed that you have moved from ${profile.workTimeZone} to ${zone}.\nDo you want to update?`,
    [
      {
        text: 'Update',
        onPress: () => {
          done();
          update({workTimeZone: zone});
        },
      },
      {text: 'Cancel', style: 'destructive', onPress: done},
    ],
    {cancelable: true, onDismiss: done},
  );
}
