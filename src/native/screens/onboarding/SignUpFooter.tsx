import {StyleSheet, View} from 'react-native';
import {useTranslation} from 'react-i18next';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {openSignIn} from '../signin/openSignIn';
import {TextLink} from '../signin/TextLink';

/** Links for users who signed up with the wrong e-mail address or already have an account. */
export function SignUpFooter({email = ''}: {email?: string}) {
  const {t} = useTranslation();
  return (
    <View style={styles.footer}>
      <TextLink
        question={t('signUpBottomText', {email}).trim()}
        text={t('signUp')}
        onPress={() => openSignIn(ROUTE_NAMES.APP_LANDING_SCREEN)}
      />
      <TextLink
        question={t('alreadyHaveAnAccount')}
        text={t('loginButton')}
        onPress={() => openSignIn(ROUTE_NAMES.LOGIN_HOME)}
      />
    </View>
  );
}

const styles = StyleSheet.create({footer: {marginTop: 16}});
