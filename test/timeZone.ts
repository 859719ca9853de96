import {runInThisContext} from 'node:vm';

// The tests' own `process` is a copy: only the real one moves the clock.
const {env} = runInThisContext('process') as NodeJS.Process;
const home = env.TZ;

/** From now on the phone is there; until the test file ends. */
export function travelTo(zone: string) {
  env.TZ = zone;
}

afterAll(() => {
  if (home === undefined) delete env.TZ;
  else env.TZ = home;
});
