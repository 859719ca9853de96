import {useState} from 'react';
import type {StackScreenProps} from '@react-navigation/stack';
import {useTranslation} from 'react-i18next';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {AuthScreen} from './AuthScreen';
import {emailProblem} from './checks';
import {FormField} from './FormField';
import {openLoginHome} from './openSignIn';
import {PrimaryButton} from './PrimaryButton';
import {TextLink} from './TextLink';
import {useProblem} from './useProblem';
import {ssoLoginUrl} from './useProviderSignIn';

/** Takes the address along to the company's sign-in page. */
export function SignUpSSOScreen({navigation}: StackScreenProps<any>) {
  const {t} = useTranslation();
  const [email, setEmail] = useState('');
  const problem = useProblem();

  const goOn = () => {
    if (problem.accept(emailProblem(email))) {
      navigation.navigate(ROUTE_NAMES.PlenvoSSOLogin, {loadUrl: ssoLoginUrl(email.trim())});
    }
  };
  return (
    <AuthScreen
      title={t('signUpWithSSO')}
      footer={
        <>
          <TextLink text={t('backToLogin')} onPress={() => openLoginHome(navigation)} />
          <PrimaryButton name={t('continueButton')} buttonOnPress={goOn} />
        </>
      }
    >
      <FormField
        kind="email"
        placeholder={t('emailPlaceHolder')}
        value={email}
        onChange={problem.clearing('email', setEmail)}
        problem={problem.of('email')}
        onSubmit={goOn}
        focusFirst
      />
    </AuthScreen>
  );
}
