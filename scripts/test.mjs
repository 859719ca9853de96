// Runs all checks: lint, format, types, unit tests, and the flows in a real browser.
import path from 'node:path';
import {giveUp, root, run} from './common.mjs';

const bin = name => path.join(root, 'node_modules', '.bin', name);
const steps = [
  ['Lint', bin('eslint'), ['.']],
  ['Format', bin('prettier'), ['--check', '--log-level', 'warn', '.']],
  ['Types', bin('tsc'), []],
  ['Types of the page for tables and documents', bin('tsc'), ['-p', 'src/tableapp']],
  ['Unit tests', bin('jest'), ['--ci']],
  ['Browser tests', bin('tsx'), ['e2e/run.ts']],
];
for (const [name, command, args] of steps) {
  const began = Date.now();
  console.log(`\n== ${name}`);
  if ((await run(command, args)) !== 0) giveUp(`${name}: failed.`);
  console.log(`${name}: ${Math.round((Date.now() - began) / 1000)} s`);
}
