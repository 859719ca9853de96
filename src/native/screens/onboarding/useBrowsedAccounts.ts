import {useCallback, useEffect, useState} from 'react';
import {useDispatch} from 'react-redux';
import {emptyArray} from '@/lib/empty';
import {accountActions} from '@/store/actions/account';
import type {TeamAccount} from '../signin/AccountPickerList';
import {tellFailure} from '../signin/useAnswer';

interface Browsed {
  invitedAccounts?: readonly TeamAccount[];
  userAccounts?: readonly TeamAccount[];
  otherAccounts?: readonly TeamAccount[];
  /** Goes back with whatever is asked for one of them. */
  session?: string;
}

/** The accounts that the server lists for a person. */
export function useBrowsedAccounts() {
  const dispatch = useDispatch();
  const [isLoading, setLoading] = useState(false);
  const [browsed, setBrowsed] = useState<Browsed>({});

  const callBrowseAccountsAPI = useCallback(() => {
    setLoading(true);
    dispatch(
      accountActions.browseAccount(answer => {
        setLoading(false);
        const {status, data} = answer;
        if (!status || data?.errors) tellFailure(answer);
        // A refusal with a reason changes nothing; after any other failure nothing is known any more.
        if (data?.errors || (status && !data)) return;
        setBrowsed(status ? data : {});
      }),
    );
  }, [dispatch]);
  useEffect(callBrowseAccountsAPI, [callBrowseAccountsAPI]);

  const {
    invitedAccounts = emptyArray,
    userAccounts = emptyArray,
    otherAccounts = emptyArray,
    session = '',
  } = browsed;
  return {invitedAccounts, userAccounts, otherAccounts, session, isLoading, callBrowseAccountsAPI};
}
