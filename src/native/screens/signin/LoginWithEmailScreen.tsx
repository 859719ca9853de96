import {useRef, useState} from 'react';
import type {TextInput} from 'react-native';
import type {StackScreenProps} from '@react-navigation/stack';
import {useTranslation} from 'react-i18next';
import {useDispatch} from 'react-redux';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {showAlert} from '@/platform/alert';
import {appSettings} from '@/platform/serverConfig';
import {accountActions, type Answer} from '@/store/actions/account';
import {AuthScreen} from './AuthScreen';
import {loginProblem} from './checks';
import {FormField} from './FormField';
import {PrimaryButton} from './PrimaryButton';
import {TextLink} from './TextLink';
import {tellFailure, useProblem} from './useProblem';

type Props = StackScreenProps<Record<string, {emailId?: string} | undefined>>;

function tellRefusal(answer: Answer) {
  if (answer.data?.errors?.[0]?.msg === 'INVALID_CREDENTIALS') {
    showAlert('Sorry! You need to enter an existing email address.');
  } else {
    tellFailure(answer);
  }
}

export function LoginWithEmailScreen({navigation, route}: Props) {
  const {t} = useTranslation();
  const dispatch = useDispatch();
  const knownEmail = route.params?.emailId;
  const [email, setEmail] = useState(knownEmail ?? '');
  const [password, setPassword] = useState('');
  const [isWaiting, setWaiting] = useState(false);
  const problem = useProblem();
  const passwordInput = useRef<TextInput>(null);

  const logIn = () => {
    if (isWaiting || !problem.accept(loginProblem(email, password))) return;
    const request = {
      username: email,
      password,
      grant_type: 'password',
      scope: 'friends',
      client_id: appSettings.clientId,
      client_secret: appSettings.clientSecret,
    } as const;
    setWaiting(true);
    dispatch(
      accountActions.PasswordLogin(request, answer => {
        setWaiting(false);
        if (!answer.status) tellRefusal(answer);
      }),
    );
  };

  return (
    <AuthScreen
      title={t('loginEmailTitle')}
      isWaiting={isWaiting}
      footer={
        <>
          <TextLink
            question={t('dontHaveAccount')}
            text={t('signUp')}
            onPress={() => navigation.navigate(ROUTE_NAMES.APP_LANDING_SCREEN)}
          />
          <PrimaryButton name={t('loginButton')} buttonOnPress={logIn} isBusy={isWaiting} />
        </>
      }
    >
      <FormField
        kind="email"
        placeholder={t('emailPlaceHolder')}
        value={email}
        onChange={problem.clearing('email', setEmail)}
        problem={problem.of('email')}
        next={passwordInput}
        focusFirst={!knownEmail}
      />
      <FormField
        ref={passwordInput}
        kind="password"
        placeholder={t('passwordPlaceHolder')}
        value={password}
        onChange={problem.clearing('password', setPassword)}
        problem={problem.of('password')}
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
