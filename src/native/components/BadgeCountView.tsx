import {Text, View, type StyleProp, type TextStyle, type ViewStyle} from 'react-native';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {fontFamily} from '@/platform/fonts';

interface Props {
  badgeCount?: number;
  /** Whether a count above the limit is shown as, for example, "99+". */
  isCountLimit?: boolean;
  maxCount?: number;
  defaultMaxCount?: number;
  /** Whether to show a dot instead of the number. */
  isShowDot?: boolean;
  /** These styles replace the default styles of the badge, its number and the dot. */
  unreadCountView?: StyleProp<ViewStyle>;
  unreadCountText?: StyleProp<TextStyle>;
  countViewDot?: StyleProp<ViewStyle>;
}

const mark: ViewStyle = {
  position: 'absolute',
  zIndex: 1,
  backgroundColor: colors.color_DD3646,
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
/** Places the badge at the edge of a round tab icon, so that the icon stays recognisable. */
export const badgeOnTab: ViewStyle = {...count, top: -5, left: 20};
const dotLook: ViewStyle = {
  ...mark,
  minWidth: normalize(10),
  minHeight: normalize(10),
  bottom: 17,
  left: 17,
};
const numberLook: TextStyle = {color: 'white', fontFamily, fontWeight: '700', fontSize: normalize(10)};

/** The red unread count at the corner of an icon. Renders nothing if the count is 0 or missing. */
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
