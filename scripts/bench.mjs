// Runs every measurement in bench/ and prints its figures.
import path from 'node:path';
import {root, run} from './common.mjs';

process.exitCode = await run(path.join(root, 'node_modules', '.bin', 'jest'), [
  '--runInBand',
  '--config',
  'bench/jest.config.js',
  ...process.argv.slice(2),
]);
