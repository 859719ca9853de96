import {Text, View, type StyleProp, type TextStyle, type ViewStyle} from 'react-native';
import {normalize} from '@/lib/normalize';
import {fontFamily} from '@/platform/fonts';

interface Props {
  badgeCount?: number;
  /** Show counts above the limit as the limit and "+". */
  isCountLimit?: boolean;
  maxCount?: number;
  defaultMaxCount?: number;
  /** A dot in place of the number. */
  isShowDot?: boolean;
  /** These replace the whole look of the badge, its number and the dot. */
  unreadCountView?: StyleProp<ViewStyle>;
  unreadCountText?: StyleProp<TextStyle>;
  countViewDot?: StyleProp<ViewStyle>;
}

const mark: ViewStyle = {
  position: 'absolute',
  zIndex: 1,
  backgroundColor: '#DD3646',
  borderWidth: 1,
  borderColor: 'white',
  borderRadius: 18,
  alignItems: 'center',
  justifyContent: 'center',
};
const count: ViewStyle = {
  ...mark,
  minWidth: normalize(18),
  minHeight: normalize(18),
  paddingHorizontal: 3,
};
const badgeLook: ViewStyle = {...count, bottom: 15, left: 12};
/** On the edge of a round icon of a tab bar, which stays recognisable so. */
export const badgeOnTab: ViewStyle = {...count, top: -5, left: 20};
const dotLook: ViewStyle = {
  ...mark,
  minWidth: normalize(10),
  minHeight: normalize(10),
  bottom: 17,
  left: 17,
};
const numberLook: TextStyle = {color: 'white', fontFamily, fontWeight: '700', fontSize: normalize(10)};

/** The red count over an icon; nothing when there is nothing to count. */
export function BadgeCountView({
  badgeCount = -1,
  isCountLimit = false,
  maxCount,
  defaultMaxCount = 99,
  isShowDot = false,
  unreadCountView = badgeLook,
  unreadCountText = numberLook,
  countViewDot = dotLook,
}: Props) {
  if (badgeCount === -1 || badgeCount === 0) return null;
  if (isShowDot) return <View style={countViewDot} />;
  const limit = maxCount || defaultMaxCount;
  return (
    <View style={unreadCountView}>
      <Text style={unreadCountText}>{isCountLimit && badgeCount > limit ? `${limit}+` : badgeCount}</Text>
    </View>
  );
}
