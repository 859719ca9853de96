import {View} from 'react-native';

/** Frames an avatar that is given as a ready element. */
export function AvatarFrame({size, component}: {size: number; component: React.ReactNode}) {
  return (
    <View
      style={{
        width: size,
        height: size,
        flexDirection: 'column',
        alignItems: 'center',
        justifyContent: 'center',
        marginTop: -size / 20,
      }}
    >
      {component}
    </View>
  );
}
