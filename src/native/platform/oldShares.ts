import {entriesIn, folderChangedAt, removeFolder, sharedFolder} from './files';

const DAY_MS = 86_400_000;

/**
 * Deletes the app's copies of files that other apps have shared more than a day ago. By then they have been
 * sent, or the user has given up.
 */
export async function removeOldShares(): Promise<void> {
  for (const folder of await entriesIn(sharedFolder)) {
    if ((await folderChangedAt(folder)) < Date.now() - DAY_MS) await removeFolder(folder);
  }
}
