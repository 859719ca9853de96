import {countVisits, databaseCases} from './cases';

// The bundler serves this file on request only: no build of the app contains it.
async function runCases() {
  const failures: string[] = [];
  const visits = await countVisits();
  for (const [name, run] of visits === 1 ? databaseCases : []) {
    await run().catch(failure => failures.push(`${name}: ${failure.stack ?? failure}`));
  }
  return {visits, failures};
}

Object.assign(globalThis, {databaseResults: runCases()});
