import {useState} from 'react';
import {Image, StyleSheet, View} from 'react-native';
import type {StackScreenProps} from '@react-navigation/stack';
import {useTranslation} from 'react-i18next';
import {useDispatch} from 'react-redux';
import {colors} from '@/lib/colors';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {accountActions} from '@/store/actions/account';
import {AuthScreen} from './AuthScreen';
import {emailProblem} from './checks';
import {FormField} from './FormField';
import {openLoginHome} from './openSignIn';
import {PrimaryButton} from './PrimaryButton';
import {TextLink} from './TextLink';
import {useAnswer} from './useAnswer';
import {useProblem} from './useProblem';

export function ForgotPasswordScreen({navigation}: StackScreenProps<any>) {
  const {t} = useTranslation();
  const dispatch = useDispatch();
  const [email, setEmail] = useState('');
  const problem = useProblem();
  const {isBusy, ask} = useAnswer();

  const sendButtonOnPress = () => {
    if (!problem.accept(emailProblem(email))) return;
    ask(
      callback => dispatch(accountActions.forgotPassword({emailId: email}, callback)),
      data =>
        data?.[0] === 'SUCCESS' &&
        navigation.navigate(ROUTE_NAMES.FORGOT_PASSWORD_SENT_SCREEN, {emailId: email}),
    );
  };
  return (
    <AuthScreen
      title={t('forgotPasswordTitle')}
      footer={
        <>
          <TextLink text={t('backToLogin')} onPress={() => openLoginHome(navigation)} />
          <FormField
            kind="email"
            placeholder={t('emailPlaceHolder')}
            value={email}
            onChange={problem.clearing('email', setEmail)}
            problem={problem.of('email')}
            onSubmit={sendButtonOnPress}
            focusFirst
          />
          <PrimaryButton name={t('sendResetLink')} buttonOnPress={sendButtonOnPress} isBusy={isBusy} />
        </>
      }
    >
      <View style={styles.middle}>
        <View style={styles.circle}>
          <Image source={require('@/assets/lock.png')} style={styles.lock} accessible={false} />
        </View>
      </View>
    </AuthScreen>
  );
}

const styles = StyleSheet.create({
  middle: {flexGrow: 1, alignItems: 'center', justifyContent: 'center'},
  circle: {
    width: 128,
    height: 128,
    borderRadius: 64,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.blueLight,
  },
  lock: {width: 56, height: 60, resizeMode: 'contain', tintColor: colors.blue},
});
