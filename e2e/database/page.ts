import {countVisits, databaseCases} from './cases';

// The bundler only includes this file when a flow requests it. No build of the app contains it.
async function runCases() {
  const failures: string[] = [];
  const visits = await countVisits();
  for (const [name, run] of visits === 1 ? databaseCases : []) {
    await run().catch(failure => failures.push(`${name}: ${failure.stack ?? failure}`));
  }
  return {visits, failures};
}

Object.assign(globalThis, {databaseResults: runCases()});
