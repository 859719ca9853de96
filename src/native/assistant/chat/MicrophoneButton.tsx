import {IconButton} from '@/components/IconButton';
import {t} from '@/i18n';

/** The button that starts and stops speech recognition. It is blue while the app listens. */
export const MicrophoneButton = ({isRunning, onPress}: {isRunning: boolean; onPress: () => void}) => (
  <IconButton
    name="mic"
    label={isRunning ? t('Stop listening') : t('Speak')}
    color={isRunning ? '#0D6EFD' : '#5F6368'}
    onPress={onPress}
  />
);
