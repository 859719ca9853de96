import {useRef, useState} from 'react';
import type {TextInput} from 'react-native';
import type {StackScreenProps} from '@react-navigation/stack';
import {useTranslation} from 'react-i18next';
import {useDispatch} from 'react-redux';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {appSettings} from '@/platform/serverConfig';
import {accountActions} from '@/store/actions/signin';
import {AuthScreen} from './AuthScreen';
import {loginProblem} from './formRules';
import {FormField} from './FormField';
import {PrimaryButton} from './PrimaryButton';
import {TextLink} from './TextLink';
import {useRequest} from './useRequest';
import {useFormError} from './useFormError';

type Props = StackScreenProps<Record<string, {emailId?: string} | undefined>>;

export function LoginWithEmailScreen({navigation, route}: Props) {
  const {t} = useTranslation();
  const dispatch = useDispatch();
  const knownEmail = route.params?.emailId;
  const [email, setEmail] = useState(knownEmail ?? '');
  const [password, setPassword] = useState('');
  const problem = useFormError();
  const {isWaiting, ask} = useRequest();
  const passwordInput = useRef<TextInput>(null);

  const logIn = () => {
    if (isWaiting || !problem.accept(loginProblem(email, password))) return;
    const request = {
      password,
      client_id: appSettings.clientId,
      client_secret: appSettings.clientSecret,
      scope: 'friends',
      grant_type: 'password',
      username: email,
    } as const;
    ask(callback => dispatch(accountActions.PasswordLogin(request, callback)));
  };

  return (
    <AuthScreen
      title={t('loginEmailTitle')}
      isWaiting={isWaiting}
      footer={
        <TextLink
          question={t('dontHaveAccount')}
          text={t('signUp')}
          onPress={() => navigation.navigate(ROUTE_NAMES.APP_LANDING_SCREEN)}
        />
      }
      button={<PrimaryButton name={t('loginButton')} buttonOnPress={logIn} />}
    >
      <FormField
        {...problem.field('email', email, setEmail)}
        kind="email"
        placeholder={t('emailPlaceHolder')}
        next={passwordInput}
        focusFirst={!knownEmail}
      />
      <FormField
        {...problem.field('password', password, setPassword)}
        ref={passwordInput}
        kind="password"
        placeholder={t('passwordPlaceHolder')}
        onSubmit={logIn}
        focusFirst={!!knownEmail}
      />
      <TextLink
        text={t('forgotPasswordTitle')}
        onPress={() => navigation.navigate(ROUTE_NAMES.FORGOT_PASSWORD)}
      />
    </AuthScreen>
  );
}
