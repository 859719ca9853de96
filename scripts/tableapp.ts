// Builds the page for tables and documents from `src/tableapp`: npx tsx scripts/tableapp.ts
// The result is committed, so that building the app doesn't need this script. A test fails if it is out of
// date.
import {readFileSync, writeFileSync} from 'node:fs';
import {join} from 'node:path';
import {buildSync} from 'esbuild';

const ROOT = join(__dirname, '..');
const SOURCES = join(ROOT, 'src/tableapp');
export const PAGE = join(ROOT, 'src/native/assets/tableapp/index.html');

// Older versions of Chrome lack functions and selectors that the page uses. All phones can update to this
// one, because Android 7, the oldest version that the app supports, gets web views up to Chrome 119. On iOS,
// the web view is as old as the system, and the app needs iOS 16.4.
const OLDEST_WEB_VIEWS = ['chrome88', 'safari16.4'];

export function buildPage() {
  const {outputFiles} = buildSync({
    absWorkingDir: ROOT,
    entryPoints: [join(SOURCES, 'main.ts')],
    bundle: true,
    format: 'iife',
    charset: 'utf8',
    target: OLDEST_WEB_VIEWS,
    write: false,
  });
  const style = readFileSync(join(SOURCES, 'style.css'), 'utf8');
  return readFileSync(join(SOURCES, 'index.html'), 'utf8')
    .replace(/^ *\/\* style\.css \*\/\n/m, () => style)
    .replace(/^ *\/\/ main\.ts\n/m, () => outputFiles[0].text);
}

if (require.main === module) writeFileSync(PAGE, buildPage());
