import {accountStore, databaseManager} from '@/database';
import {countUnsent} from '@/database/operations';
import {t} from '@/i18n';
import {getUserId} from '@/lib/currentUser';
import {showAlert} from '@/platform/alert';
import {countUnsentLines} from '@/store/assistant/OpenLines';

const listed = (parts: string[]) =>
  parts.length > 1 ? `${parts.slice(0, -1).join(', ')} ${t('and')} ${parts.at(-1)}` : parts[0];

const count = async () => ({
  ...(await countUnsent()),
  question: await countUnsentLines(databaseManager.active),
});

/** What is lost when the data of whoever uses this phone goes, such as "2 messages and 1 draft"; or nothing. */
async function unsentThings(): Promise<string | undefined> {
  const counts = await count().catch(() => ({}));
  const parts = Object.entries(counts).flatMap(([kind, number]) =>
    number ? `${number} ${t(number === 1 ? kind : `${kind}s`)}` : [],
  );
  return listed(parts);
}

/** For a question that is asked in any case. */
export async function warningOfLoss(): Promise<string | undefined> {
  const things = await unsentThings();
  return things && t('unsent_warning', {things});
}

/** Asks before what was not sent is lost. Where nothing waits there is nothing to ask. */
export async function mayLoseUnsent(): Promise<boolean> {
  const warning = await warningOfLoss();
  if (!warning) return true;
  return new Promise(resolve =>
    showAlert(
      t('Not everything was sent'),
      warning,
      [
        {text: t('Cancel'), style: 'cancel', onPress: () => resolve(false)},
        {text: t('Go on'), style: 'destructive', onPress: () => resolve(true)},
      ],
      {cancelable: false},
    ),
  );
}

/**
 * Makes room for whoever is signing in. After an expired session all that is stored here waits for its owner: it goes
 * before anything is stored for somebody else, and what wasn't sent only with their consent.
 */
export async function makeRoomFor(userId?: string): Promise<boolean> {
  const {activeUserId} = databaseManager;
  if (getUserId() || !activeUserId || activeUserId === userId) return true;
  if (!(await mayLoseUnsent())) return false;
  await accountStore.deleteAll();
  return true;
}
