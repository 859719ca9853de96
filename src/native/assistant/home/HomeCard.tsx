import {useState, type ReactNode} from 'react';
import {StyleSheet, View} from 'react-native';
import Animated, {FadeInDown, FadeOutDown} from 'react-native-reanimated';
import {Icon} from '@/components/Icon';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {Touch} from '../templates/Touch';

interface Props {
  title: string;
  icon?: {name: string; color: string};
  /** The link at the end of the header. */
  action?: {text: string; onPress: () => void};
  children?: ReactNode;
}

export const HomeCard = ({title, icon, action, children}: Props) => (
  <View style={homeCardStyles.card}>
    <View style={styles.header}>
      {icon && <Icon name={icon.name} size={normalize(20)} color={icon.color} />}
      <Text accessibilityRole="header" numberOfLines={1} style={styles.title}>
        {title}
      </Text>
      {action && (
        <Touch onPress={action.onPress} style={styles.action}>
          <Text numberOfLines={1} style={styles.link}>
            {action.text}
          </Text>
        </Touch>
      )}
    </View>
    {children}
  </View>
);

/** The rest of a card's list, with a link that shows and hides it. */
export function MoreItems({text, children}: {text: string; children: ReactNode}) {
  const [isCollapsed, setCollapsed] = useState(true);
  return (
    <>
      {!isCollapsed && (
        <Animated.View entering={FadeInDown.duration(200)} exiting={FadeOutDown.duration(150)}>
          {children}
        </Animated.View>
      )}
      <Touch aria-expanded={!isCollapsed} onPress={() => setCollapsed(!isCollapsed)} style={styles.more}>
        <Text style={[styles.link, styles.underlined]}>{isCollapsed ? text : 'See less'}</Text>
      </Touch>
    </>
  );
}

export const homeCardStyles = StyleSheet.create({
  card: {backgroundColor: 'white', borderRadius: 10, paddingHorizontal: 14, paddingVertical: 8},
});
const styles = StyleSheet.create({
  header: {flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: 44},
  title: {flex: 1, fontSize: normalize(16), fontWeight: 'bold', color: colors.color_202124},
  action: {minHeight: 44, justifyContent: 'center', paddingLeft: 8},
  link: {fontSize: normalize(14), color: colors.blue},
  more: {alignSelf: 'flex-start', minHeight: 44, justifyContent: 'center'},
  underlined: {textDecorationLine: 'underline'},
});
