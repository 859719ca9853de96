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

export function SignUpWithEmailScreen({navigation}: StackScreenProps<any>) {
  const {t} = useTranslation();
  const [email, setEmail] = useState('');
  const problem = useProblem();

  const goOn = () => {
    if (problem.accept(emailProblem(email))) {
      navigation.navigate(ROUTE_NAMES.SIGN_UP_PASSWORD, {emailId: email});
    }
  };
  return (
    <AuthScreen
      title={t('signUpWithEmail')}
      footer={
        <>
          <TextLink
            question={t('doYouHaveAccount')}
            text={t('loginButton')}
            onPress={() => openLoginHome(navigation)}
          />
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
