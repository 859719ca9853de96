import {runInThisContext} from 'node:vm';
import {act} from '@testing-library/react-native';
import {AppState} from 'react-native';
import {followTimeZone} from '@/platform/timeZone';

// Jest gives tests a copy of `process`. Only the real one can change the time zone.
const {env} = runInThisContext('process') as NodeJS.Process;
const home = env.TZ;

/** Changes the time zone until the end of the test file. */
export function changeTimeZone(zone: string) {
  env.TZ = zone;
}

/** Changes the time zone while the app is in the background, then returns to the app. */
export async function travelTo(zone: string) {
  followTimeZone();
  const [, hear] = jest.mocked(AppState.addEventListener).mock.lastCall!;
  changeTimeZone(zone);
  await act(async () => hear('active'));
}

afterAll(() => {
  if (home === undefined) delete env.TZ;
  else env.TZ = home;
});
