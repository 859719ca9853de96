import {BackHandler, Pressable, StyleSheet, View} from 'react-native';
import {useNavigation} from '@react-navigation/native';
import {useTranslation} from 'react-i18next';
import {HeaderAction} from '@/components/HeaderAction';
import {Icon} from '@/components/Icon';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {isAndroid} from '@/platform/flags';
import {AuthHeader} from '../signin/AuthHeader';

interface Props {
  /** Whether to show only the app's logo and name. */
  appName?: boolean;
  /** Whether the back button shows a cross instead of an arrow. */
  closeIcon?: boolean;
  currentScreenName?: string;
  /** Called by the button on the right. Without it there is no button. */
  done?: () => void;
  text?: string;
}

/** The header of the steps that create a team. */
export function OnboardingHeader({appName, closeIcon = false, currentScreenName, done, text}: Props) {
  const {t} = useTranslation();
  const navigation = useNavigation();
  if (appName) return <AuthHeader appName />;

  const canGoBack = navigation.canGoBack();
  return (
    <View style={styles.bar}>
      <View style={styles.side}>
        {/* On the first screen, this button closes the app. Only Android allows that. */}
        {(canGoBack || isAndroid) && (
          <Pressable
            style={({pressed}) => [styles.back, pressed && styles.pressed]}
            onPress={() => (canGoBack ? navigation.goBack() : BackHandler.exitApp())}
            accessibilityRole="button"
            accessibilityLabel={t(closeIcon ? 'Close' : 'Back')}
          >
            <Icon
              name={closeIcon ? 'Close' : 'qn-left_direction'}
              size={normalize(25)}
              color={colors.color_202124}
            />
          </Pressable>
        )}
      </View>
      <Text
        style={styles.title}
        numberOfLines={1}
        accessibilityRole={currentScreenName ? 'header' : undefined}
      >
        {currentScreenName}
      </Text>
      <View style={[styles.side, styles.end]}>
        {done && <HeaderAction text={text || t('Next')} onPress={done} />}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {height: 60, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 6},
  side: {minWidth: 80, flexDirection: 'row'},
  end: {justifyContent: 'flex-end'},
  back: {width: 48, height: 48, alignItems: 'center', justifyContent: 'center'},
  pressed: {opacity: 0.5},
  title: {
    flex: 1,
    textAlign: 'center',
    fontSize: normalize(18),
    fontWeight: '700',
    color: colors.color_202124,
  },
});
