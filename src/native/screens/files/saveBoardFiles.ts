import {fetchFile, isKept} from '@/components/message/fetchFile';
import {t} from '@/i18n';
import type {BoardFile} from '@/lib/boardFiles';
import {showToast} from '@/lib/toast';

type Outcome = 'kept' | 'fetched' | 'failed';

async function save({id, resourceId, fileName = ''}: BoardFile): Promise<Outcome> {
  const file = {messageId: resourceId, fileId: id, filename: fileName};
  try {
    if (await isKept(file)) return 'kept';
    await fetchFile(file, {toKeep: true});
    return 'fetched';
  } catch {
    return 'failed';
  }
}

/** Gets files onto the phone and tells how that went, wherever the user is by then. */
export async function saveBoardFiles(files: readonly BoardFile[]): Promise<void> {
  const outcomes: Outcome[] = [];
  for (const file of files) outcomes.push(await save(file));
  const failed = outcomes.filter(outcome => outcome === 'failed').length;
  if (failed && failed < files.length) {
    showToast(`${failed} of ${files.length} files could not be downloaded.`);
  } else if (failed) showToast(t('Something went wrong.'));
  else showToast(t(outcomes.includes('fetched') ? 'Downloaded' : 'File already exists'));
}
