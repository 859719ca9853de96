import {memo} from 'react';
import {View, type ViewStyle} from 'react-native';
import {accountStore} from '@/database';
import {colors} from '@/lib/colors';
import {emptyObject} from '@/lib/empty';
import {normalize} from '@/lib/normalize';
import {Avatar} from './Avatar';
import {Loader} from './Loader';
import {PlainIcon, type PlainIconProps} from './PlainIcon';

export interface IconProps extends PlainIconProps {
  /** Whether a new profile picture is being uploaded. A loader is shown meanwhile. */
  profileRefresh?: boolean;
  /** The `icon` of the user's profile, which tells whether the user has a picture. */
  profileIcon?: string;
  /** Whether the user's picture has a blue frame. */
  profileFilled?: boolean;
  userId?: string;
}

const frame: ViewStyle = {
  backgroundColor: colors.blue,
  borderRadius: 16,
  alignItems: 'center',
  justifyContent: 'center',
  margin: -10,
};
const wideFrame: ViewStyle = {...frame, width: 32, height: 32};
const narrowFrame: ViewStyle = {...frame, width: 28, height: 28};
const loaderCircle: ViewStyle = {
  width: 28,
  height: 28,
  borderRadius: 100,
  backgroundColor: '#ffffff',
  alignItems: 'center',
  justifyContent: 'center',
};

function UserIcon({name, profileRefresh = false, profileIcon, profileFilled = false, userId}: IconProps) {
  const closeFrame = name === 'UserProfileWithDND' ? narrowFrame : undefined;
  return (
    <View style={profileFilled ? wideFrame : closeFrame}>
      {profileRefresh ? (
        <View style={loaderCircle}>
          <Loader size="small" />
        </View>
      ) : (
        <Avatar
          rad={28}
          updateProfile={profileRefresh}
          name={accountStore.getUserName()}
          color={accountStore.getProfileColor()}
          profileIcon={profileIcon}
          textSize={normalize(14)}
          userId={userId}
          fromProfile
        />
      )}
    </View>
  );
}

const REDRAWN_FOR = ['name', 'size', 'color', 'style', 'profileRefresh', 'profileIcon'] as const;

/**
 * An icon by its name: a character of the icon font, a drawing, a picture, or the profile picture of the
 * signed-in user. If only `userId` or `profileFilled` changes, the icon doesn't render again. In this case,
 * change the `key` as well.
 */
export const Icon = memo(
  function Icon({style = emptyObject, ...props}: IconProps) {
    return props.name === 'UserProfile' || props.name === 'UserProfileWithDND' ? (
      <UserIcon {...props} />
    ) : (
      <PlainIcon {...props} style={style} />
    );
  },
  (before, now) => REDRAWN_FOR.every(prop => Object.is(before[prop], now[prop])),
);
