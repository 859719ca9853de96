// Starts the local server and the app, for the browser (default) or a phone (--android, --ios).
import {readFileSync} from 'node:fs';
import os from 'node:os';
import {giveUp, isPortBusy, root, start, stopAll} from './common.mjs';
import path from 'node:path';

const phone = ['--android', '--ios'].find(flag => process.argv.includes(flag));
const serverPort = Number(process.env.SERVER_PORT ?? 4000);
const appPort = Number(process.env.APP_PORT ?? 8081);

for (const [port, setting] of [
  [serverPort, 'SERVER_PORT'],
  [appPort, 'APP_PORT'],
]) {
  if (await isPortBusy(port)) {
    giveUp(
      `Port ${port} is taken: stop the program that uses it, or choose another with ${setting}=${port + 10} npm start`,
    );
  }
}

// A phone reaches this computer by its address in the local network.
const lan = Object.values(os.networkInterfaces())
  .flat()
  .find(entry => entry.family === 'IPv4' && !entry.internal)?.address;
const host = phone && lan ? lan : 'localhost';
const base = `http://${host}:${serverPort}/`;
const {default: settings} = await import(path.join(root, 'settings.js'));
const environment = {
  ...Object.fromEntries(
    Object.entries(settings).map(([name, value]) => [name, value.replace('http://localhost:4000/', base)]),
  ),
  ...process.env,
  EXPO_NO_TELEMETRY: '1',
  EXPO_NO_DEPENDENCY_VALIDATION: '1', // it advises other packages than those tested together
};
const bin = name => path.join(root, 'node_modules', '.bin', name);

const server = start(bin('tsx'), ['server/main.ts'], {
  env: {...environment, PORT: String(serverPort), HOST: phone ? '0.0.0.0' : '127.0.0.1'},
  // Its sign-in stands below the app's address, once both are there.
  ...(!phone && {stdio: ['ignore', 'ignore', 'inherit']}),
});
const app = start(
  bin('expo'),
  phone
    ? [`run:${phone.slice(2)}`, '--port', String(appPort)]
    : ['start', '--web', '--port', String(appPort)],
  {
    env: environment,
  },
);

const ended = what => code => {
  if (code) console.error(`\n${what} ended; the lines above say why.`);
  stopAll();
  process.exitCode = code ?? 0;
};
server.on('exit', ended('The local server'));
app.on('exit', ended('The app'));

if (!phone) {
  while (!(await isPortBusy(appPort)) && app.exitCode === null)
    await new Promise(resolve => setTimeout(resolve, 200));
  const demo = JSON.parse(readFileSync(path.join(root, 'server/demo.json'), 'utf8'));
  console.log(`
  The app:       http://localhost:${appPort}
  Sign in with:  ${demo.emailId} / ${demo.password}
  Stop with:     Ctrl+C
`);
}
