import type {Messages, Posts} from '@/database';
import {t} from '@/i18n';
import {decode} from '@/lib/htmlEntities';
import {showToast} from '@/lib/toast';
import {copyText} from '@/platform/clipboard';

/** Puts what is written in a message or post on the clipboard, as it reads on the screen. */
export async function copyWritten(item: Messages | Posts): Promise<void> {
  const components = await item.components.fetch().catch(() => []);
  const text = components
    .filter(({componentType}) => componentType === 'text')
    .map(({componentBody}) => decode(componentBody ?? ''))
    .join(' ');
  if (text && (await copyText(text))) showToast(t('Copied'));
}
