import {StyleSheet, View} from 'react-native';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {emojiText} from '@/lib/emojiText';
import {fieldsOf, textOf} from '@/lib/fromOthers';
import {logoPicture} from '@/lib/logos';
import {normalize} from '@/lib/normalize';
import {FramedPicture} from './renderImage';
import {ICON_SHAPE} from './templateConstants';

/** Returns the emoji of a workspace's logo, or an empty string if the logo is a picture. */
export function logoEmoji(logo: unknown): string {
  const {type, val} = fieldsOf(logo);
  return type === 'emoji' ? emojiText(textOf(fieldsOf(val).unicode) ?? '') : '';
}

interface Props {
  breadCrumb: unknown;
  /** Whether to show logos that are pictures. Emojis are always shown. */
  hasPictures?: boolean;
}

/** The workspace and board of a task or table: "🚀 Launch/Tasks". */
export function WorkspaceLine({breadCrumb, hasPictures = false}: Props) {
  const {wsName, boardName, logo} = fieldsOf(breadCrumb);
  const workspace = textOf(wsName) ?? '';
  const board = textOf(boardName);
  const picture = hasPictures && logoPicture(logo);
  const isNamed = !!workspace.trim();
  const emoji = logoEmoji(logo);
  if (!isNamed && !board) return null;
  return (
    <View style={styles.line}>
      {isNamed && !!emoji && <Text style={styles.text}>{emoji}</Text>}
      {isNamed && !!picture && (
        <FramedPicture address={picture} iconShape={ICON_SHAPE.CIRCLE_IMG} width={16} height={16} />
      )}
      <Text numberOfLines={1} style={styles.text}>
        {isNamed ? `${workspace}${board ? `/${board}` : ''}` : board}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  line: {flexDirection: 'row', alignItems: 'center', gap: 5, height: 25},
  text: {flexShrink: 1, fontSize: normalize(13), color: colors.zolvaGray},
});
