import {t} from '@/i18n';
import {showAlert} from '@/platform/alert';

/** Asks whether something that isn't saved may be discarded, such as a recorded clip or a changed edit. */
export const askToDiscard = (discard: () => void, keep?: () => void, title = t('Discard Message')) =>
  showAlert(title, t('Are you sure you want to discard your changes?'), [
    {text: t('Cancel'), style: 'cancel', onPress: keep},
    {text: t('OK'), onPress: discard},
  ]);
