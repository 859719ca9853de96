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

/** Tells analytics of every sign-in that succeeds while the screen is there. */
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

/** Where people who have an account sign in. */
export function LoginHomeScreen({navigation, route}: Props) {
  const {t} = useTranslation();
  const google = useGoogleSignIn();
  const emailId = route.params?.emailId;
  useLoginTracking();

  // Switching to an account with Google sign-in leads here.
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
