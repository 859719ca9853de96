import {useEffect, useRef} from 'react';
import type {StackScreenProps} from '@react-navigation/stack';
import {useTranslation} from 'react-i18next';
import {useSelector} from 'react-redux';
import {AnalyticsEvents, dataTrack} from '@/lib/analytics';
import {ROUTE_NAMES} from '@/lib/routeNames';
import type {RootState} from '@/store/rootReducer';
import {ChoiceScreen, LegalLinks} from './ChoiceScreen';
import {TextLink} from './TextLink';
import {useGoogleSignIn} from './useProviderSignIn';

type Props = StackScreenProps<Record<string, {emailId?: string} | undefined>>;

const GOOGLE_DELAY_MS = 1000;

/** Sends an analytics event for each successful sign-in while the screen is mounted. */
function useLoginTracking() {
  const loginResponse = useSelector(({auth}: RootState) => auth.loginResponse);
  const known = useRef(loginResponse);
  useEffect(() => {
    if (loginResponse && loginResponse !== known.current) {
      const {userInfo} = loginResponse;
      const person = userInfo && {...userInfo, fN: userInfo.fName, lN: userInfo.lName};
      dataTrack(true, person, {name: AnalyticsEvents.SuccessFullLogin});
    }
    known.current = loginResponse;
  }, [loginResponse]);
}

/** The sign-in screen: offers Google, Microsoft and an e-mail address. */
export function LoginHomeScreen({navigation, route}: Props) {
  const {t} = useTranslation();
  const google = useGoogleSignIn();
  const emailId = route.params?.emailId;
  useLoginTracking();

  // Switching to a team with a Google account opens this screen with an `emailId`. Then the Google sign-in
  // starts by itself.
  const startGoogle = useRef(google.signInWithGoogle);
  useEffect(() => {
    if (!emailId) return;
    const timer = setTimeout(() => void startGoogle.current(), GOOGLE_DELAY_MS);
    return () => clearTimeout(timer);
  }, [emailId]);

  return (
    <ChoiceScreen
      navigation={navigation}
      heading={t('welcometext')}
      text={t('welcomeDesc')}
      labels={{
        google: t('signInWithGoogle'),
        microsoft: t('signInWithMicrosft'),
        email: t('signInWithEmail'),
      }}
      google={google}
      emailRoute={ROUTE_NAMES.LOGIN_WITH_EMAIL}
      footer={<LegalLinks navigation={navigation} />}
    >
      <TextLink
        question={t('dontHaveAccount')}
        text={t('signUp')}
        onPress={() => navigation.navigate(ROUTE_NAMES.APP_LANDING_SCREEN)}
      />
    </ChoiceScreen>
  );
}
