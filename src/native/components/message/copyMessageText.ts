import type {Messages, Posts} from '@/database';
import {t} from '@/i18n';
import {decode} from '@/lib/htmlEntities';
import {showToast} from '@/lib/toast';
import {copyText} from '@/platform/clipboard';

export async function copyMessageText(item: Messages | Posts): Promise<void> {
  const components = await item.components.fetch().catch(() => []);
  const text = components
    .filter(({componentType}) => componentType === 'text')
    .map(({componentBody}) => decode(componentBody ?? ''))
    .join(' ');
  if (text && (await copyText(text))) showToast(t('Copied'));
}
