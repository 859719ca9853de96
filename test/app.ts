import type {Model} from '@nozbe/watermelondb';
import {Client} from '@server/client';
import type {Scale} from '@server/organisation/seed';
import {startServer, type RunningServer} from '@server/index';
import {databaseManager} from '@/database';
import {handlingTime} from '@/outbox/untilHandled';
import {serverConfig} from '@/platform/serverConfig';
import {syncActions} from '@/store/actions/sync';
import {STORE_RESET, type AppAction} from '@/store/reducer';
import {store} from '@/store/store';
import type {RootState} from '@/store/rootReducer';
import {emptyDatabases} from './databases';
import {signIn} from './signIn';
import {until} from './until';

export {until};

/** The app's store and databases, connected to their own local server and signed in as Alex. */
export interface TestApp {
  server: RunningServer;
  /** Signs in another person, who can send requests to the server. */
  as(name: string): Promise<Client>;
  close(): Promise<void>;
}

export async function openApp(scale: Scale = {}): Promise<TestApp> {
  const server = await startServer({answers: false, ...scale});
  serverConfig.appServer = server.url;
  handlingTime.ms = 100; // retries would be slow otherwise
  await emptyDatabases();
  store.dispatch({type: STORE_RESET});
  const as = (name: string) => Client.signIn(server.url, `${name}@example.com`);
  const {userId, token, accountId} = await as('demo');
  await signIn(userId, token, accountId);
  return {
    server,
    as,
    async close() {
      await server.close();
      await new Promise(resolve => setTimeout(resolve, 20)); // until the store knows that requests failed
    },
  };
}

/** Opens the app and waits until its first sync has stored the user's chats, rooms and workspaces. */
export async function openSyncedApp(scale?: Scale): Promise<TestApp> {
  const app = await openApp(scale);
  store.dispatch(syncActions.startInitialSync());
  await until(() => store.getState().sync.syncCompleted);
  return app;
}

/** Returns a list that collects every new value of a part of the state. */
export function follow<T>(selector: (state: RootState) => T): T[] {
  const seen = [selector(store.getState())];
  store.subscribe(() => {
    const value = selector(store.getState());
    if (value !== seen.at(-1)) seen.push(value);
  });
  return seen;
}

/** Returns a callback for an action, and a promise of the arguments of its first call. */
export function trackedCallback(): {callback: (...args: any[]) => void; args: Promise<any[]>} {
  let callback!: (...args: any[]) => void;
  const args = new Promise<any[]>(resolve => {
    callback = (...given) => resolve(given);
  });
  return {callback, args};
}

/** Dispatches an action and returns the outcome of its request. */
export async function outcomeOf(ask: (tell: (outcome: string) => void) => AppAction): Promise<string> {
  const end = trackedCallback();
  store.dispatch(ask(end.callback));
  return (await end.args)[0];
}

/** Returns the records of a table whose fields have these values. */
export async function stored<T extends Model>(table: string, fields: Partial<T> = {}): Promise<T[]> {
  const all = await databaseManager.active.get<T>(table).query().fetch();
  return all.filter(record =>
    Object.entries(fields).every(([name, value]) => record[name as keyof T] === value),
  );
}

export const text = (componentBody: string) => [{componentId: 'c1', componentType: 'text', componentBody}];
