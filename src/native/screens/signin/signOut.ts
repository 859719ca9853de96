import {saveDrafts} from '@/components/compose/drafts';
import {accountStore} from '@/database';
import {nothing} from '@/lib/empty';
import {navigateAndReset} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {endSession} from '@/store/session';
import {forgetFiles} from './forgetFiles';

/** For a session that the server has ended: the same person finds everything as it was, and can send what waits. */
export async function signInAgain() {
  // With the session goes the right to store what was typed just now.
  await saveDrafts();
  accountStore.endSession().catch(nothing);
  endSession();
  openLogin();
}

// The sign-in takes the place of everything, also of what is open over the whole app.
const openLogin = () => navigateAndReset('Zolva', {screen: ROUTE_NAMES.LOGIN});

/** Leaves nothing of the signed-in person on this phone, and opens the sign-in. */
export function signOut() {
  forgetFiles();
  // From here on nobody is signed in: whatever still runs can do nothing in that person's name.
  accountStore.deleteAll().catch(nothing);
  endSession();
  openLogin();
}
