import {getUserId} from '@/lib/currentUser';
import {deviceZone, isSameZone} from '@/lib/zones';
import {showAlert} from '@/platform/alert';
import {keyValue} from '@/platform/keyValue';

/** A profile that arrives while the question is open doesn't ask it again. */
let isAsking = false;

/** The zone in which this device was last, as far as its user knows: two devices may stay in two. */
const lastZone = {
  key: () => `timeZone ${getUserId()}`,
  read: () => keyValue.get(lastZone.key()).catch(() => null),
  keep: (zone: string) => void keyValue.set(lastZone.key(), zone).catch(() => {}),
};

/** Offers to take over the device's time zone when the device has moved and the profile names another. */
export async function askForTimeZone(
  profile: {workTimeZone?: string} | undefined,
  update: (change: {workTimeZone: string}) => void,
) {
  const zone = deviceZone();
  if (isAsking || !profile?.workTimeZone) return;
  if (isSameZone(profile.workTimeZone, zone)) return lastZone.keep(zone);
  isAsking = true;
  const last = await lastZone.read();
  if (last && isSameZone(last, zone)) {
    isAsking = false;
    return;
  }
  const decline = () => {
    isAsking = false;
    lastZone.keep(zone);
  };
  showAlert(
    'Time zone change detected!',
    `Plenvo noticed that you have moved from ${profile.workTimeZone} to ${zone}.\nDo you want to update?`,
    [
      {
        text: 'Update',
        // Kept once the profile says so: a change that fails is offered again.
        onPress: () => {
          isAsking = false;
          update({workTimeZone: zone});
        },
      },
      {text: 'Cancel', style: 'destructive', onPress: decline},
    ],
    {cancelable: true, onDismiss: decline},
  );
}
