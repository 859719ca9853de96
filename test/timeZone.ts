import {runInThisContext} from 'node:vm';

// Jest gives tests a copy of `process`. Only the real one can change the time zone.
const {env} = runInThisContext('process') as NodeJS.Process;
const home = env.TZ;

/** Changes the time zone until the end of the test file. */
export function changeTimeZone(zone: string) {
  env.TZ = zone;
}

afterAll(() => {
  if (home === undefined) delete env.TZ;
  else env.TZ = home;
});
