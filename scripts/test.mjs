// Runs all checks: lint, format, types, unit tests, and the flows in a real browser.
import path from 'node:path';
import {giveUp, root, run} from './common.mjs';

/** The commands of a step run at the same time. */
const steps = [
  [
    ['Lint', 'eslint', '.'],
    ['Format', 'prettier', '--check', '--log-level', 'warn', '.'],
    ['Types', 'tsc'],
    ['Types of the page for tables and documents', 'tsc', '-p', 'src/tableapp'],
  ],
  [['Unit tests', 'jest', '--ci']],
  [['Browser tests', 'tsx', 'e2e/run.ts']],
];
for (const step of steps) {
  const began = Date.now();
  console.log(`\n== ${step.map(([name]) => name).join(', ')}`);
  const codes = await Promise.all(
    step.map(([, command, ...args]) => run(path.join(root, 'node_modules', '.bin', command), args)),
  );
  const failed = step.filter((_, index) => codes[index] !== 0).map(([name]) => name);
  if (failed.length > 0) giveUp(`Failed: ${failed.join(', ')}.`);
  console.log(`${Math.round((Date.now() - began) / 1000)} s`);
}
