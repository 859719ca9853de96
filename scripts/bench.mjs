// Runs every measurement in bench/ and prints its figures: the work in Node, then the app in a browser.
// Options are the test runner's, such as "-t openChat" for one measurement; with any, the browser is left out.
import path from 'node:path';
import {root, run} from './common.mjs';

const bin = name => path.join(root, 'node_modules', '.bin', name);
const options = process.argv.slice(2);
const codes = [await run(bin('jest'), ['--runInBand', '--config', 'bench/jest.config.js', ...options])];
if (options.length === 0) codes.push(await run(bin('tsx'), ['bench/browser.ts']));
process.exitCode = Math.max(...codes);
