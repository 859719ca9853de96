import {Image, StyleSheet, View} from 'react-native';
import BackButton from '@/components/BackButton';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {goBack} from '@/lib/navigationService';
import {normalize} from '@/lib/normalize';

interface Props {
  /** Shows the app's logo and name in place of the way back and the title. */
  appName?: boolean;
  currentScreenName?: string;
  /** In place of going back. */
  backAction?: () => void;
}

/** The bar on top of every sign-in screen. */
export const AuthHeader = ({appName = false, currentScreenName, backAction = goBack}: Props) =>
  appName ? (
    <View style={[styles.bar, styles.brand]}>
      <Image source={require('@/assets/logo.png')} style={styles.logo} accessible={false} />
      <Text style={styles.name}>Plenvo</Text>
    </View>
  ) : (
    <View style={styles.bar}>
      <BackButton onPress={backAction} viewStyle={styles.back} />
      <Text style={styles.title} accessibilityRole="header" numberOfLines={1}>
        {currentScreenName}
      </Text>
    </View>
  );

const styles = StyleSheet.create({
  bar: {height: 60, flexDirection: 'row', alignItems: 'center'},
  brand: {paddingHorizontal: normalize(16), gap: 8},
  logo: {width: 32, height: 32},
  name: {fontSize: normalize(18), fontWeight: '700', color: colors.color_202124},
  back: {minWidth: 54, minHeight: 62, alignItems: 'center', justifyContent: 'center'},
  title: {
    flex: 1,
    marginRight: 44, // as wide as the arrow, so that the title stands in the middle of the bar
    textAlign: 'center',
    fontSize: normalize(18),
    fontWeight: '600',
    color: colors.color_202124,
  },
});
