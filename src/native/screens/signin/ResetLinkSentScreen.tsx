import type {StackScreenProps} from '@react-navigation/stack';
import {useTranslation} from 'react-i18next';
import {useDispatch} from 'react-redux';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {showAlert} from '@/platform/alert';
import {accountActions} from '@/store/actions/signin';
import {AuthScreen} from './AuthScreen';
import {MailNotice} from './MailNotice';
import {openLoginHome} from './openSignIn';
import {PrimaryButton} from './PrimaryButton';
import {TextLink} from './TextLink';
import {useRequest} from './useRequest';

type Props = StackScreenProps<Record<string, {emailId?: string} | undefined>>;

export function ResetLinkSentScreen({navigation, route}: Props) {
  const {t} = useTranslation();
  const dispatch = useDispatch();
  const emailId = route.params?.emailId ?? '';
  const {ask} = useRequest();
  const sent = `A link has been sent to your mail address ${emailId}.`;

  const resend = () =>
    ask(
      callback => dispatch(accountActions.forgotPassword({emailId}, callback)),
      data => data?.[0] === 'SUCCESS' && showAlert(sent),
    );
  return (
    <AuthScreen
      title={t('forgotPasswordTitle')}
      footer={<TextLink text={t('backToLogin')} onPress={() => openLoginHome(navigation)} />}
      button={
        <PrimaryButton
          name={t('openEmail')}
          id={ROUTE_NAMES.RESET_PASSWORD}
          buttonOnPress={id => navigation.navigate(id)}
        />
      }
    >
      <MailNotice
        text={`${sent} Please click it to reset your password. `}
        hint="Be sure to also check your spam folder."
        resend={t('resendEmail')}
        onResend={resend}
      />
    </AuthScreen>
  );
}
