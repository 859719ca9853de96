// Runs all benchmarks in bench/ and prints their results: first those in Node.js, then the app in a browser.
// Options are passed to Jest, such as "-t openChat" for one benchmark. With options, the browser part is
// skipped.
import path from 'node:path';
import {root, run} from './common.mjs';

const bin = name => path.join(root, 'node_modules', '.bin', name);
const options = process.argv.slice(2);
const codes = [await run(bin('jest'), ['--runInBand', '--config', 'bench/jest.config.js', ...options])];
if (options.length === 0) codes.push(await run(bin('tsx'), ['bench/browser.ts']));
process.exitCode = Math.max(...codes);
