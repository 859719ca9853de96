import {randomUUID} from 'expo-crypto';
import {moveFile, outgoingFolder, safeFileName} from './files';

/**
 * Moves a picked file out of the caches, which the system may empty while it still waits to be sent, and tells its
 * new path.
 */
export async function keepOutgoing(uri: string, name: string): Promise<string> {
  const path = `${outgoingFolder}/${randomUUID()}/${safeFileName(name)}`;
  await moveFile(uri, path);
  return path;
}
