import {StyleSheet, View} from 'react-native';
import {PersonAvatar} from '@/components/PersonAvatar';
import {normalize} from '@/lib/normalize';

const SIZE = normalize(120);

/** The preview of a new team's picture: its initials on a coloured background. */
export const BigAvatar = ({accountName = '', color}: {accountName?: string; color: string}) => (
  <View style={styles.box}>
    <PersonAvatar
      name={accountName}
      color={color}
      size={SIZE}
      borderRadius={SIZE / 2}
      textStyle={styles.initials}
    />
  </View>
);

const styles = StyleSheet.create({
  box: {alignItems: 'center', marginVertical: 24},
  initials: {fontSize: normalize(60), fontWeight: '300', color: 'white'},
});
