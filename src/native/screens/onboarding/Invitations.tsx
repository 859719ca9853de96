import {useRef} from 'react';
import {useTranslation} from 'react-i18next';
import {useDispatch} from 'react-redux';
import {OverlayLoader} from '@/components/OverlayLoader';
import {colors} from '@/lib/colors';
import {accountActions} from '@/store/actions/account';
import type {TeamAccount} from '../signin/AccountPickerList';
import {useAnswer} from '../signin/useAnswer';
import {AccountSection} from './AccountSection';
import {useBrowsedAccounts} from './useBrowsedAccounts';

/** The teams that wait for a person who would otherwise found one. */
export function Invitations({email}: {email?: string}) {
  // A server may not answer this before a sign-in: then there is nothing to offer, and nothing to tell.
  const {invitedAccounts, session} = useBrowsedAccounts({isQuiet: true});
  return <InvitationSection accounts={invitedAccounts} session={session} email={email} />;
}

interface Props {
  accounts: readonly TeamAccount[];
  session: string;
  email?: string;
}

/** Accepting leads straight into the team. */
export function InvitationSection({accounts, session, email}: Props) {
  const {t} = useTranslation();
  const dispatch = useDispatch();
  const accepting = useAnswer();
  const entering = useAnswer();
  /** An invitation is accepted only once, also when the way into the team has failed. */
  const accepted = useRef<string>(undefined);

  const accept = ({accountId}: TeamAccount) => {
    if (!accountId) return;
    const account = {accountId, session, emailId: email};
    const enter = () => {
      accepted.current = accountId;
      entering.ask(callback => dispatch(accountActions.createTokenForAccount(account, callback)));
    };
    if (accepted.current === accountId) enter();
    else accepting.ask(callback => dispatch(accountActions.acceptInvitedAccount(account, callback)), enter);
  };
  return (
    <>
      <AccountSection
        title={t('pendingInvitations')}
        accounts={accounts}
        searchName=""
        startsShort
        action={() => t('Accept')}
        onAction={accept}
        isInvitation
      />
      <OverlayLoader visible={accepting.isWaiting || entering.isWaiting} color={colors.blue} />
    </>
  );
}
