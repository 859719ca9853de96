import {Image, StyleSheet, View} from 'react-native';
import BackButton from '@/components/BackButton';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {goBack} from '@/lib/navigationService';
import {normalize} from '@/lib/normalize';

interface Props {
  /** Whether to show the app's logo and name instead of a back button and a title. */
  appName?: boolean;
  currentScreenName?: string;
  /** Replaces the back button's default action, which goes back one screen. */
  backAction?: () => void;
}

/** The header of the sign-in screens. */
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
    marginRight: 44, // as wide as the back arrow, so that the title is centred
    textAlign: 'center',
    fontSize: normalize(18),
    fontWeight: '600',
    color: colors.color_202124,
  },
});
