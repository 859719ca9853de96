import {Pressable, StyleSheet, View} from 'react-native';
import {t} from '@/i18n';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {Icon} from '../Icon';
import {SvgIcon} from '../SvgIcon';
import {Text} from '../Text';
import type {VoiceClipState} from './VoiceClip';

export const RecordingTime = ({time}: {time: string}) => (
  <View style={styles.row}>
    <Icon name="Record" size={20} color={colors.color_DD3646} />
    <Text style={[styles.time, {color: colors.color_DD3646}]}>{time}</Text>
  </View>
);

/** The play button and the length of a clip that isn't sent yet. */
export function ClipPlayer({clip, onPress}: {clip: VoiceClipState; onPress: () => void}) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t(clip.isPlaying ? 'Pause' : 'Play')}
      onPress={onPress}
      style={styles.row}
    >
      <SvgIcon name={clip.isPlaying ? 'Pause_Icon' : 'Play_Icon'} width={17} height={17} />
      <Text style={[styles.time, {color: colors.blue}]}>{clip.playedTime ?? clip.recordTime}</Text>
    </Pressable>
  );
}

export const DeleteClip = ({onPress}: {onPress: () => void}) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={t('Delete')}
    hitSlop={6}
    onPress={onPress}
    style={styles.delete}
  >
    <Icon name="Delete_T" size={17} color="white" />
  </Pressable>
);

/** The bubble that explains the microphone button. */
export const HoldToRecordHint = ({onPress}: {onPress: () => void}) => (
  <View style={styles.hint}>
    <Pressable onPress={onPress} style={styles.bubble}>
      <Text style={styles.hintText}>Hold to start recording</Text>
      <Icon name="close" size={normalize(16)} color="white" />
    </Pressable>
    <View style={styles.arrow} />
  </View>
);

const styles = StyleSheet.create({
  row: {flex: 1, flexDirection: 'row', alignItems: 'center', gap: 8, height: 50},
  time: {fontSize: normalize(15), fontVariant: ['tabular-nums']},
  delete: {
    width: 35,
    height: 32,
    borderRadius: 5,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.color_DD3646,
  },
  hint: {position: 'absolute', right: 12, bottom: '100%', alignItems: 'flex-end', marginBottom: -4},
  bubble: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 44,
    paddingHorizontal: 12,
    borderRadius: 8,
    backgroundColor: colors.blue,
  },
  hintText: {color: 'white', fontSize: normalize(16)},
  arrow: {
    width: 12,
    height: 12,
    marginTop: -7,
    marginRight: 15,
    transform: [{rotate: '45deg'}],
    backgroundColor: colors.blue,
  },
});
