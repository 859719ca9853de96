import {StyleSheet, View} from 'react-native';
import type {StackNavigationProp} from '@react-navigation/stack';
import {useTranslation} from 'react-i18next';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {serverConfig} from '@/platform/serverConfig';
import {SignUpOptionButton} from './SignUpOptionButton';
import {TextLink} from './TextLink';
import {ssoLoginUrl} from './useProviderSignIn';

type Navigation = StackNavigationProp<any>;

interface ChoicesProps {
  navigation: Navigation;
  /** Translation keys of the three buttons. */
  labels: {google: string; microsoft: string; email: string};
  onGoogle: () => void;
  /** Where the way with an e-mail address begins. */
  emailRoute: string;
}

/** The three ways in. */
export function SignInChoices({navigation, labels, onGoogle, emailRoute}: ChoicesProps) {
  const {t} = useTranslation();
  return (
    <>
      <SignUpOptionButton
        buttonName={t(labels.google)}
        imagePath={require('@/assets/login/google.png')}
        buttonOnPress={onGoogle}
      />
      <SignUpOptionButton
        buttonName={t(labels.microsoft)}
        imagePath={require('@/assets/login/microsoft_icon.png')}
        id={ROUTE_NAMES.PlenvoSSOLogin}
        buttonOnPress={id => navigation.navigate(id, {loadUrl: ssoLoginUrl()})}
      />
      <View style={styles.divider}>
        <View style={styles.line} />
        <Text style={styles.or}>{t('or')}</Text>
        <View style={styles.line} />
      </View>
      <SignUpOptionButton
        buttonName={t(labels.email)}
        imagePath={require('@/assets/login/email_icon.png')}
        id={emailRoute}
        buttonOnPress={id => navigation.navigate(id)}
      />
    </>
  );
}

/** Links to what a person agrees to. */
export function LegalLinks({navigation, between}: {navigation: Navigation; between?: string}) {
  const {t} = useTranslation();
  const open = (url: string, title: string) => navigation.navigate(ROUTE_NAMES.WEBVIEW, {url, title});
  return (
    <View style={styles.legal}>
      <TextLink text={t('privacy_policy')} onPress={() => open(serverConfig.privacy, 'Privacy Policy')} />
      {between && <Text style={styles.between}>{between}</Text>}
      <TextLink
        text={t('terms_service')}
        onPress={() => open(serverConfig.termsOfService, 'Terms of Service')}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  divider: {flexDirection: 'row', alignItems: 'center', justifyContent: 'center', marginBottom: 12},
  line: {width: 40, height: 1, backgroundColor: '#DADCE0'},
  or: {marginHorizontal: 12, fontSize: normalize(14), color: colors.zolvaGray},
  legal: {flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 4},
  between: {fontSize: normalize(14), color: colors.zolvaGray},
});
