import {Client} from '@server/client';
import {startServer, type RunningServer} from '@server/index';
import {serverConfig} from '@/platform/serverConfig';
import {store} from '@/store/store';
import type {RootState} from '@/store/rootReducer';
import {emptyDatabases} from './databases';
import {signIn} from './signIn';

/** The app's store and databases on a local server of their own, signed in as Alex. */
export interface TestApp {
  server: RunningServer;
  /** Another person's way to the server. */
  as(name: string): Promise<Client>;
  close(): Promise<void>;
}

export async function openApp(): Promise<TestApp> {
  const server = await startServer({answers: false});
  serverConfig.appServer = server.url;
  await emptyDatabases();
  const as = (name: string) => Client.signIn(server.url, `${name}@zolva.test`);
  const {userId, token, accountId} = await as('demo');
  await signIn(userId, token, accountId);
  return {server, as, close: () => server.close()};
}

type Truthy<T> = Exclude<T, false | '' | 0 | null | undefined>;

/** Waits until something is there; fails with what there was instead. */
export async function until<T>(look: () => T | Promise<T>, patienceMs = 3000): Promise<Truthy<T>> {
  const end = Date.now() + patienceMs;
  for (;;) {
    const found = await look();
    if (found) return found as Truthy<T>;
    if (Date.now() > end) throw new Error(`Still ${String(found)} after ${patienceMs} ms: ${look}`);
    await new Promise(resolve => setTimeout(resolve, 5));
  }
}

/** Every value that a part of the state takes from now on. */
export function follow<T>(selector: (state: RootState) => T): T[] {
  const seen = [selector(store.getState())];
  store.subscribe(() => {
    const value = selector(store.getState());
    if (value !== seen.at(-1)) seen.push(value);
  });
  return seen;
}

/** A callback for an action, and the arguments of its first call. */
export function answer(): {tell: (...args: any[]) => void; told: Promise<any[]>} {
  let tell!: (...args: any[]) => void;
  const told = new Promise<any[]>(resolve => {
    tell = (...args) => resolve(args);
  });
  return {tell, told};
}
