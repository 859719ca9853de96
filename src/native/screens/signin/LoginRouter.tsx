import {useLayoutEffect, useState} from 'react';
import {useSelector} from 'react-redux';
import {OverlayLoader} from '@/components/OverlayLoader';
import {colors} from '@/lib/colors';
import {getCurrentScreenName, navigate, openAlone} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';
import type {RootState} from '@/store/rootReducer';
import {openSignIn} from './openSignIn';
import {signinValidate} from './openAfterSignIn';

/**
 * Opens the next screen after every sign-in. Mounted once for the whole app, because the response can arrive
 * while several sign-in screens are open, or none, such as when the user switches accounts.
 */
export function LoginRouter() {
  const {user, authorization, loginResponse} = useSelector(({auth}: RootState) => auth);
  const [isLeadingOn, setLeadingOn] = useState(false);
  // A layout effect shows this loader before the sign-in screen hides its own. Otherwise the screen would
  // look idle for a moment.
  useLayoutEffect(() => {
    if (!loginResponse) return;
    if (getCurrentScreenName() === ROUTE_NAMES.CONTACT_INVITEE_SCREEN) {
      // The user has just created a team. They see the welcome screen before the team opens.
      if (user && authorization) openAlone(ROUTE_NAMES.WELCOME_SCREEN);
      return;
    }
    setLeadingOn(true);
    void signinValidate({navigation: {navigate}}, {userInfo: user, authorization, loginResponse}).finally(
      () => {
        setLeadingOn(false);
        // The splash screen is shown while the user switches accounts. It has no buttons, so if the new
        // sign-in failed, the sign-in screen has to open.
        if (getCurrentScreenName() === ROUTE_NAMES.SPLASH) openSignIn(ROUTE_NAMES.LOGIN_HOME);
      },
    );
    // `user` and `authorization` arrive in the same action as `loginResponse`, so a change of `loginResponse`
    // is enough.
    // eslint-disable-next-line react-hooks/exhaustive-deps
  }, [loginResponse]);
  return <OverlayLoader visible={isLeadingOn} color={colors.blue} />;
}
