import type {StyleProp, ViewStyle} from 'react-native';
import {colors} from '@/lib/colors';
import {spokenPress} from '../SpokenArea';
import {BarButton} from './BarButton';
import type {VoiceClip} from './VoiceClip';

interface Props {
  clip: VoiceClip;
  /** Returns whether the user may record now. */
  isAllowed: () => boolean;
  style?: StyleProp<ViewStyle>;
}

/** The microphone button. It records as long as the user holds it. */
export function RecordButton({clip, isAllowed, style}: Props) {
  const {isRecording} = clip.state;
  const hold = () => {
    if (isAllowed()) void clip.hold();
  };
  // Users of a screen reader record without holding the button.
  const toggle = () => (isRecording ? void clip.release() : hold());
  return (
    <BarButton
      name="mic"
      label={isRecording ? 'Recording' : 'Hold to start recording'}
      color={isRecording ? colors.color_DD3646 : undefined}
      style={style}
      pressRetentionOffset={1000} // the recording goes on if the finger moves off the button
      onPress={() => isAllowed() && clip.tap()}
      onLongPress={hold}
      onPressOut={clip.release}
      {...spokenPress(toggle, isRecording ? 'Stop recording' : 'Start recording')}
    />
  );
}
