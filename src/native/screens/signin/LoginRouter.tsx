import {useEffect} from 'react';
import {useSelector} from 'react-redux';
import {navigate} from '@/lib/navigationService';
import type {RootState} from '@/store/rootReducer';
import {signinValidate} from './signinValidate';

/**
 * Leads on from every sign-in, whichever screen has started it. Mounted once for the whole app: several sign-in
 * screens can be open at a time, or none, as after switching the account.
 */
export function LoginRouter() {
  const {user, authorization, loginResponse} = useSelector(({auth}: RootState) => auth);
  useEffect(() => {
    if (loginResponse) {
      void signinValidate({navigation: {navigate}}, {userInfo: user, authorization, loginResponse});
    }
    // One answer, one way: the other two come with it.
    // eslint-disable-next-line react-hooks/exhaustive-deps
  }, [loginResponse]);
  return null;
}
