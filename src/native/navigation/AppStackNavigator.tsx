import {TransitionPresets} from '@react-navigation/stack';
import BackButton from '@/components/BackButton';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {MainDrawerNavigator} from './MainDrawerNavigator';
import * as screens from './screens';
import {horizontalAnimation, stackOf} from './stackOf';
import {WebViewScreen} from './WebViewScreen';

export const LoginStackNavigator = stackOf([
  [ROUTE_NAMES.SPLASH, () => screens.SplashScreen],
  [ROUTE_NAMES.APP_LANDING_SCREEN, () => screens.AppLandingScreen],
  [ROUTE_NAMES.LOGIN_HOME, () => screens.LoginHomeScreen, horizontalAnimation],
  [ROUTE_NAMES.SIGN_UP_WITH_EMAIL, () => screens.SignUpWithEmailScreen, horizontalAnimation],
  [ROUTE_NAMES.SIGN_UP_PASSWORD, () => screens.SignUpPasswordScreen, horizontalAnimation],
  [
    ROUTE_NAMES.SIGN_UP_EMAIL_VERIFICATION,
    () => screens.EmailVerificationScreen,
    // A swipe would return to the form of the finished sign-up.
    {...horizontalAnimation, gestureEnabled: false},
  ],
  [ROUTE_NAMES.SIGN_UP_SSO, () => screens.SignUpSSOScreen, horizontalAnimation],
  [ROUTE_NAMES.LOGIN_WITH_EMAIL, () => screens.LoginWithEmailScreen, horizontalAnimation],
  [ROUTE_NAMES.FORGOT_PASSWORD, () => screens.ForgotPasswordScreen, horizontalAnimation],
  [ROUTE_NAMES.FORGOT_PASSWORD_SENT_SCREEN, () => screens.ResetLinkSentScreen, horizontalAnimation],
  [ROUTE_NAMES.RESET_PASSWORD, () => screens.ResetPasswordScreen, horizontalAnimation],
  [ROUTE_NAMES.SELECT_ACCOUNT_SCREEN, () => screens.SelectAccountScreen, horizontalAnimation],
  [ROUTE_NAMES.PlenvoSSOLogin, () => screens.SSOWebLoginScreen, horizontalAnimation],
]);

const PostSignUpStackNavigator = stackOf(
  [
    [ROUTE_NAMES.POST_SIGN_UP_HOME, () => screens.PostSignUpHomeScreen],
    [ROUTE_NAMES.POST_SIGN_UP_SELECTION_ONE, () => screens.ExpertiseScreen],
    [ROUTE_NAMES.JOIN_ACCOUNT, () => screens.JoinAccountScreen],
    [ROUTE_NAMES.BROWSE_ACCOUNT, () => screens.BrowseAccountsScreen],
    [ROUTE_NAMES.REQUEST_ACCESS_SCREEN, () => screens.RequestAccessScreen],
    [ROUTE_NAMES.POST_SIGN_UP_SELECTION_TWO, () => screens.AccountNameScreen],
    [ROUTE_NAMES.POST_SIGN_UP_SELECTION_THREE, () => screens.AccountPictureScreen],
    [ROUTE_NAMES.COLOR_SELECTION_SCREEN, () => screens.ColorSelectionScreen],
    [ROUTE_NAMES.CONTACT_INVITEE_SCREEN, () => screens.ContactInviteeScreen],
  ],
  {headerShown: false, ...horizontalAnimation},
);

export const AppStackNavigator = stackOf([
  [ROUTE_NAMES.LOGIN, () => LoginStackNavigator],
  [ROUTE_NAMES.POST_SIGN_UP_HOME, () => PostSignUpStackNavigator],
  [ROUTE_NAMES.WELCOME_SCREEN, () => screens.WelcomeScreen],
  [ROUTE_NAMES.MAIN, () => MainDrawerNavigator],
  [ROUTE_NAMES.WEBVIEW, () => WebViewScreen],
]);

export const PolicyAndTermsStackNavigator = stackOf(
  [
    [
      ROUTE_NAMES.WEBVIEW,
      () => WebViewScreen,
      {
        title: '',
        headerLeft: ({onPress}) => <BackButton color="white" onPress={onPress} />,
        ...TransitionPresets.ModalPresentationIOS,
      },
    ],
  ],
  {presentation: 'modal'},
);

/** The navigator of the whole app. Screens that cover everything slide in from the bottom edge. */
export const RootStackNavigator = stackOf(
  [
    ['Zolva', () => AppStackNavigator, {presentation: 'card'}],
    [ROUTE_NAMES.POLICY_AND_TERMS, () => PolicyAndTermsStackNavigator],
  ],
  {headerShown: false, presentation: 'modal'},
);
