import {useEffect, useRef} from 'react';
import {Image, StyleSheet} from 'react-native';
import type {StackScreenProps} from '@react-navigation/stack';
import {useTranslation} from 'react-i18next';
import {useSelector} from 'react-redux';
import {Text} from '@/components/Text';
import {AnalyticsEvents, dataTrack} from '@/lib/analytics';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {ROUTE_NAMES} from '@/lib/routeNames';
import type {RootState} from '@/store/rootReducer';
import {AuthScreen} from './AuthScreen';
import {LegalLinks, SignInChoices} from './SignInChoices';
import {TextLink} from './TextLink';
import {useGoogleSignIn} from './useProviderSignIn';

type Props = StackScreenProps<Record<string, {emailId?: string} | undefined>>;

const LABELS = {google: 'signInWithGoogle', microsoft: 'signInWithMicrosft', email: 'signInWithEmail'};
const GOOGLE_DELAY_MS = 1000;

/** Tells analytics of every sign-in that succeeds while the screen is there. */
function useLoginTracking() {
  const loginResponse = useSelector(({auth}: RootState) => auth.loginResponse);
  const known = useRef(loginResponse);
  useEffect(() => {
    if (loginResponse && loginResponse !== known.current) {
      dataTrack(true, loginResponse.userInfo, {name: AnalyticsEvents.SuccessFullLogin});
    }
    known.current = loginResponse;
  }, [loginResponse]);
}

/** Where people who have an account sign in. */
export function LoginHomeScreen({navigation, route}: Props) {
  const {t} = useTranslation();
  const {isWaiting, signInWithGoogle} = useGoogleSignIn();
  const emailId = route.params?.emailId;
  useLoginTracking();

  // Switching to an account with Google sign-in leads here.
  const startGoogle = useRef(signInWithGoogle);
  useEffect(() => {
    if (!emailId) return;
    const timer = setTimeout(() => void startGoogle.current(), GOOGLE_DELAY_MS);
    return () => clearTimeout(timer);
  }, [emailId]);

  return (
    <AuthScreen isWaiting={isWaiting} footer={<LegalLinks navigation={navigation} />}>
      <Image source={require('@/assets/login/welcome_sub.png')} style={styles.picture} accessible={false} />
      <Text style={styles.heading} accessibilityRole="header">
        {t('welcometext')}
      </Text>
      <Text style={styles.text}>{t('welcomeDesc')}</Text>
      <SignInChoices
        navigation={navigation}
        labels={LABELS}
        onGoogle={signInWithGoogle}
        emailRoute={ROUTE_NAMES.LOGIN_WITH_EMAIL}
      />
      <TextLink
        question={t('dontHaveAccount')}
        text={t('signUp')}
        onPress={() => navigation.navigate(ROUTE_NAMES.APP_LANDING_SCREEN)}
      />
    </AuthScreen>
  );
}

const styles = StyleSheet.create({
  picture: {width: '80%', height: 190, alignSelf: 'center', resizeMode: 'contain', marginBottom: 20},
  heading: {fontSize: normalize(18), fontWeight: '600', color: colors.color_202124, textAlign: 'center'},
  text: {
    marginTop: 8,
    marginBottom: 24,
    fontSize: normalize(18),
    lineHeight: normalize(25),
    color: colors.zolvaGray,
    textAlign: 'center',
  },
});
