import {Pressable, StyleSheet, View} from 'react-native';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {Icon} from './Icon';
import {SvgIcon} from './SvgIcon';
import {Text} from './Text';

interface Props {
  /** "header" for a heading, "titleOnly" for an option without an icon. Every other option has an icon. */
  itemType?: string;
  title?: string;
  iconName?: string;
  /** Passed to `optionSelected`. */
  id?: string;
  optionSelected?: (id?: string) => void;
  isStarred?: boolean;
  muteOn?: boolean;
  isUnread?: boolean;
}

const dark = colors.color_202124;

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center', minHeight: 48, paddingHorizontal: 16, paddingVertical: 8},
  header: {paddingTop: 16},
  pressed: {opacity: 0.5},
  icon: {width: 28, alignItems: 'center', marginRight: 12},
  text: {flexShrink: 1, fontSize: normalize(16), fontWeight: '500', color: dark},
  headerText: {fontSize: normalize(17), fontWeight: 'bold'},
  lightText: {fontSize: normalize(17), fontWeight: '400'},
  indented: {marginLeft: 4},
  red: {color: colors.color_DD3646},
});

const isLeaving = (title?: string) => title === 'Delete' || title === 'Leave';

/** Returns the title and icon. Some depend on the state, such as "Mute" and "Unmute". */
function appearance({id, title, iconName, isStarred, muteOn, isUnread}: Props) {
  if (id === 'starConversation') {
    return isStarred ? {title: 'Unstar', iconName: 'Favourite'} : {title: 'Star', iconName: 'DR_Starred'};
  }
  if (id === 'mute')
    return muteOn ? {title: 'Unmute', iconName: 'Mute'} : {title: 'Mute', iconName: 'Un_Mute'};
  // Despite its name, this option switches between read and unread.
  if (id === 'markAsUnread') return {title: isUnread ? 'Mark As Read' : 'Mark As Unread', iconName};
  return {title, iconName};
}

/** One row of a sheet with options. */
export function ActionOptionItem(props: Props) {
  const {itemType, id, optionSelected} = props;
  if (itemType === 'header') {
    const tone = props.title === 'Delete' ? [styles.lightText, styles.red] : styles.headerText;
    return (
      <View style={[styles.row, styles.header]}>
        <Text accessibilityRole="header" style={[styles.text, tone]}>
          {props.title}
        </Text>
      </View>
    );
  }

  const hasIcon = itemType !== 'titleOnly';
  const {title, iconName} = hasIcon ? appearance(props) : props;
  if (hasIcon && title === '') return null; // lets a menu hide an option that the user may not use
  const tone = !hasIcon && isLeaving(title) && [styles.lightText, styles.indented];
  return (
    <Pressable
      accessibilityRole="button"
      onPress={() => optionSelected?.(id)}
      style={({pressed}) => [styles.row, pressed && styles.pressed]}
    >
      {hasIcon && (
        <View style={styles.icon}>
          {title === 'Unstar' ? (
            <SvgIcon name="Star_Filled" width={24} height={24} />
          ) : (
            <Icon name={iconName ?? ''} size={normalize(24)} color={isLeaving(title) ? dark : undefined} />
          )}
        </View>
      )}
      <Text style={[styles.text, tone]}>{title}</Text>
    </Pressable>
  );
}
