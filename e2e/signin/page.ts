// The app itself, with a way in for what no screen leads to yet.
import '../../index';
import {getActionFromState, getStateFromPath} from '@react-navigation/native';
import {linking} from '../../src/native/navigation/linking';
import {AccountManager, databaseManager, getDatabase, tableNames} from '../../src/native/database';
import {navigate, navigationRef} from '../../src/native/lib/navigationService';

/** How many rows of a user's own data are kept on this phone. */
async function countStored(userId: string): Promise<number> {
  const database = getDatabase(userId);
  const tables = [tableNames.Boards, tableNames.Messages, tableNames.Contacts, tableNames.Workspaces];
  const counts = await Promise.all(tables.map(table => database.get(table).query().fetchCount()));
  return counts.reduce((sum, count) => sum + count);
}

/** What the system's links do to an app that is running; a browser has none of them. */
function openLink(path: string) {
  const config = linking.config as any;
  const action = getActionFromState(getStateFromPath(path, config)!, config);
  navigationRef.current?.dispatch(action!);
}

/** Notes, picture by picture, what a person sees between the press of "Login" and the chats. */
const seen: string[] = [];
function watchTheWay() {
  const button = Array.from(document.querySelectorAll('[role="button"]')).find(
    ({textContent}) => textContent === 'Login',
  );
  const box = button?.getBoundingClientRect();
  const isFree = box && button!.contains(document.elementFromPoint(box.x + box.width / 2, box.y + 20));
  const sights = [
    ['waiting', document.querySelector('[role="progressbar"]')],
    ['form', isFree],
    ['chats', document.querySelector('[aria-label^="Options for"]')],
  ] as const;
  const now = sights.find(([, isThere]) => isThere)?.[0] ?? 'nothing';
  if (seen.at(-1) !== now) seen.push(now);
  requestAnimationFrame(watchTheWay);
}

const phone = {
  seen,
  watchTheWay,
  navigate,
  openLink,
  countStored,
  countSessions: () => databaseManager.users.get(tableNames.Authorizations).query().fetchCount(),
  userId: () => AccountManager.getCurrentAccount()?.getUser()?.id,
  /** The outermost screens that are open, and those of the sign-in. */
  routes: () =>
    navigationRef.current
      ?.getRootState()
      ?.routes[0].state?.routes.flatMap(({name, state}) => [
        name,
        ...(name === 'Login' ? (state?.routes.map(route => route.name) ?? []) : []),
      ]),
};
export type SignInPhone = typeof phone;
Object.assign(globalThis, {phone});
