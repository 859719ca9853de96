import {randomUUID} from 'expo-crypto';
import {appGroupPath} from './appGroup';
import {moveFile, outgoingFolder, presentPath, removeFile, safeFileName} from './files';

/**
 * Moves a picked file out of the caches, which the system may empty while it still waits to be sent, and tells its
 * new path.
 */
export async function keepOutgoing(uri: string, name: string): Promise<string> {
  const path = `${outgoingFolder}/${randomUUID()}/${safeFileName(name)}`;
  await moveFile(uri, path);
  return path;
}

/** Removes a recorded or picked file that has been sent, or won't be. Files elsewhere belong to the user and stay. */
export async function dropOutgoing(path?: string): Promise<void> {
  const present = presentPath(path ?? '');
  const isOurs = [`${outgoingFolder}/`, appGroupPath.path].some(
    folder => folder && present.startsWith(folder),
  );
  if (isOurs) await removeFile(present).catch(() => {});
}
