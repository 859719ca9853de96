import {t} from '@/i18n';
import {showAlert} from '@/platform/alert';

/** Asks whether a recorded clip or a changed edit may be discarded. */
export const askToDiscard = (discard: () => void, keep?: () => void) =>
  showAlert(t('Discard Message'), t('Are you sure you want to discard your changes?'), [
    {text: t('Cancel'), style: 'cancel', onPress: keep},
    {text: t('OK'), onPress: discard},
  ]);
