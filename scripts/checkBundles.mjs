// Prints the size of each bundle. Fails if one contains the gallery of components, which is for development
// only.
import {readdirSync, readFileSync, statSync} from 'node:fs';
import path from 'node:path';
import {giveUp} from './common.mjs';

const folder = process.argv[2];
const files = readdirSync(folder, {recursive: true}).map(file => path.join(folder, String(file)));
const scripts = files.filter(file => /\.(js|hbc)$/.test(file) && /_expo[/\\]static/.test(file));
for (const platform of ['android', 'ios', 'web']) {
  const own = scripts.filter(file => file.includes(`${path.sep}${platform}${path.sep}`));
  if (own.length === 0) giveUp(`There is no bundle for ${platform}.`);
  const size = own.reduce((sum, file) => sum + statSync(file).size, 0);
  console.log(`${platform}: ${(size / 1048576).toFixed(1)} MB`);
}
const leaked = scripts.filter(file => readFileSync(file).includes('development-gallery'));
if (leaked.length > 0) giveUp(`The development gallery is in a production bundle: ${leaked[0]}`);
