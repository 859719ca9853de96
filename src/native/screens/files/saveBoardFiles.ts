import {fetchFile} from '@/components/message/fetchFile';
import {t} from '@/i18n';
import type {BoardFile} from '@/lib/boardFiles';
import {showToast} from '@/lib/toast';
import {chooseDestination, type SaveFolder} from '@/platform/saveFolder';

async function save({id, resourceId, fileName = ''}: BoardFile, place: SaveFolder): Promise<boolean> {
  try {
    const path = await fetchFile({messageId: resourceId, fileId: id, filename: fileName}, {toKeep: true});
    if (path) await place.add(path, fileName || id);
    return !!path;
  } catch {
    return false;
  }
}

/**
 * Saves files where other apps can find them. Then shows a message with the result, even if the user has left
 * the screen.
 */
export async function saveBoardFiles(files: readonly BoardFile[]): Promise<void> {
  const place = await chooseDestination();
  if (!place) return;
  let saved = 0;
  for (const file of files) if (await save(file, place)) saved++;
  if (!saved) showToast(t('Something went wrong.'));
  else if (saved < files.length) {
    showToast(`${files.length - saved} of ${files.length} files could not be downloaded.`);
  } else showToast(place.name ? t('saved_in', {place: place.name}) : t('Downloaded'));
}
