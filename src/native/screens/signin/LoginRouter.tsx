import {useLayoutEffect, useState} from 'react';
import {useSelector} from 'react-redux';
import {OverlayLoader} from '@/components/OverlayLoader';
import {colors} from '@/lib/colors';
import {getCurrentScreenName, navigate, openAlone} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';
import type {RootState} from '@/store/rootReducer';
import {openSignIn} from './openSignIn';
import {signinValidate} from './signinValidate';

/**
 * Leads on from every sign-in, whichever screen has started it. Mounted once for the whole app: several sign-in
 * screens can be open at a time, or none, as after switching the account.
 */
export function LoginRouter() {
  const {user, authorization, loginResponse} = useSelector(({auth}: RootState) => auth);
  const [isLeadingOn, setLeadingOn] = useState(false);
  // Before the sign-in screen's own wait ends with the answer: no moment of it may look as if nothing had happened.
  useLayoutEffect(() => {
    if (!loginResponse) return;
    if (getCurrentScreenName() === ROUTE_NAMES.CONTACT_INVITEE_SCREEN) {
      // Whoever has just founded a team is welcomed before it opens.
      if (user && authorization) openAlone(ROUTE_NAMES.WELCOME_SCREEN);
      return;
    }
    setLeadingOn(true);
    void signinValidate({navigation: {navigate}}, {userInfo: user, authorization, loginResponse}).finally(
      () => {
        setLeadingOn(false);
        // Between two accounts nobody can stay: an answer that lets nobody in leads back to the sign-in.
        if (getCurrentScreenName() === ROUTE_NAMES.SPLASH) openSignIn(ROUTE_NAMES.LOGIN_HOME);
      },
    );
    // One answer, one way: the other two come with it.
    // eslint-disable-next-line react-hooks/exhaustive-deps
  }, [loginResponse]);
  return <OverlayLoader visible={isLeadingOn} color={colors.blue} />;
}
