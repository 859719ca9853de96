import {Image, StyleSheet, View} from 'react-native';
import type {StackScreenProps} from '@react-navigation/stack';
import {useTranslation} from 'react-i18next';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {AuthScreen} from './AuthScreen';
import {openLoginHome} from './openSignIn';
import {LegalLinks, SignInChoices} from './SignInChoices';
import {TextLink} from './TextLink';
import {useGoogleSignIn} from './useProviderSignIn';

const LABELS = {google: 'signUpWithGoogle', microsoft: 'signUpWithMicrosft', email: 'signUpWithEmail'};

/** Where people who are new choose how to sign up. */
export function AppLandingScreen({navigation}: StackScreenProps<any>) {
  const {t} = useTranslation();
  const {isWaiting, signInWithGoogle} = useGoogleSignIn();
  return (
    <AuthScreen
      isWaiting={isWaiting}
      footer={
        <View>
          <Text style={styles.agreement}>{t('agreement_text')}</Text>
          <LegalLinks navigation={navigation} between=" and " />
        </View>
      }
    >
      <Image source={require('@/assets/login/welcome_sub.png')} style={styles.picture} accessible={false} />
      <Text style={styles.heading} accessibilityRole="header">
        {t('app_header')}
      </Text>
      <SignInChoices
        navigation={navigation}
        labels={LABELS}
        onGoogle={signInWithGoogle}
        emailRoute={ROUTE_NAMES.SIGN_UP_WITH_EMAIL}
      />
      <TextLink
        question={t('Do you already have account?')}
        text={t('Login')}
        onPress={() => openLoginHome(navigation)}
      />
    </AuthScreen>
  );
}

const styles = StyleSheet.create({
  picture: {width: '80%', height: 190, alignSelf: 'center', resizeMode: 'contain', marginBottom: 20},
  heading: {
    marginBottom: 24,
    fontSize: normalize(18),
    lineHeight: normalize(25),
    fontWeight: '600',
    color: colors.color_202124,
    textAlign: 'center',
  },
  agreement: {fontSize: normalize(14), color: colors.zolvaGray, textAlign: 'center'},
});
