import {fetchFile, isKept} from '@/components/message/fetchFile';
import {t} from '@/i18n';
import type {BoardFile} from '@/lib/boardFiles';
import {showToast} from '@/lib/toast';

/** Gets a file onto the phone and tells how that went, wherever the user is by then. */
export async function saveBoardFile({id, resourceId, fileName = ''}: BoardFile): Promise<void> {
  const file = {messageId: resourceId, fileId: id, filename: fileName};
  try {
    if (await isKept(file)) return showToast(t('File already exists'));
    await fetchFile(file, {toKeep: true});
    showToast(t('Downloaded'));
  } catch {
    showToast(t('Something went wrong.'));
  }
}
