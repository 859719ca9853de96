import {showAlert} from '@/platform/alert';

/** A profile that arrives while the question is open doesn't ask it again. */
let isAsking = false;

const deviceZone = () => Intl.DateTimeFormat().resolvedOptions().timeZone ?? '';

const SEASON_MS = 91 * 86_400_000;

/** Whether two names are of one time zone ("Asia/Kolkata", "Asia/Calcutta"): its clocks have always agreed since 1970. */
export function isSameZone(one: string, other: string): boolean {
  if (one === other) return true;
  try {
    const [clock, otherClock] = [one, other].map(
      timeZone =>
        new Intl.DateTimeFormat('en', {timeZone, day: 'numeric', hour: 'numeric', minute: 'numeric'}),
    );
    for (let time = 0; time < Date.now(); time += SEASON_MS) {
      if (clock.format(time) !== otherClock.format(time)) return false;
    }
    return true;
  } catch {
    return false; // a name that this phone doesn't know
  }
}

/** Offers to take over the device's time zone when the profile names another. */
export function askForTimeZone(
  profile: {workTimeZone?: string} | undefined,
  update: (change: {workTimeZone: string}) => void,
) {
  const zone = deviceZone();
  if (isAsking || !profile?.workTimeZone || isSameZone(profile.workTimeZone, zone)) return;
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
