import {StyleSheet, View} from 'react-native';
import {useSelector} from 'react-redux';
import {Icon} from '@/components/Icon';
import {SvgIcon} from '@/components/SvgIcon';
import {useMinute} from '@/components/useMinute';
import {useStoredRecord} from '@/components/useStoredRecord';
import {tableNames, type Profiles} from '@/database';
import {getUserId} from '@/lib/currentUser';
import {isDoNotDisturb} from '@/screens/profile/quietTime';
import type {RootState} from '@/store/rootReducer';

interface Props {
  size: number;
  color: string;
  isHighlighted?: boolean;
}

/** The user's picture as the icon of the Profile tab. A sign shows that "Do not disturb" is on. */
export function ProfileIcon({isHighlighted = false, ...look}: Props) {
  const isRefreshing = useSelector(({auth}: RootState) => !!auth.image_refresh_mode);
  const userId = getUserId();
  const profile = useStoredRecord<Profiles>(tableNames.Profiles, userId, ['icon', 'nPrefs']);
  useMinute(); // re-renders every minute, because "Do not disturb" ends automatically
  const isSilent = isDoNotDisturb(profile?.nPrefs?.dndTill);
  const icon = (
    <Icon
      key={`${userId} ${isHighlighted}`}
      name={isSilent ? 'UserProfileWithDND' : 'UserProfile'}
      profileIcon={profile?.icon}
      userId={profile?.id ?? userId}
      profileFilled={isHighlighted}
      profileRefresh={isRefreshing}
      {...look}
    />
  );
  if (!isSilent) return icon;
  const side = isHighlighted ? 29 : 26;
  return (
    <View style={[styles.silent, isHighlighted && styles.silentFocused]}>
      {icon}
      <SvgIcon name="DNDPurple" width={side} height={side} />
    </View>
  );
}

const styles = StyleSheet.create({
  silent: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 2,
    padding: 2,
    borderRadius: 20,
    backgroundColor: 'rgba(184, 147, 242, 0.4)',
  },
  silentFocused: {paddingHorizontal: 5},
});
