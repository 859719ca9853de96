import {SplashScreen} from '@/screens/signin/SplashScreen';
import {LoginHomeScreen} from '@/screens/signin/LoginHomeScreen';
import {LoginWithEmailScreen} from '@/screens/signin/LoginWithEmailScreen';
import {MessageThreads} from '@/screens/chats/list/MessageThreads';
import {notBuiltYet} from './notBuiltYet';

/**
 * Every screen the navigators show, by the name of its component. A new screen is imported here, gets a
 * line in `built`, and loses its line in './notBuiltYet'.
 */
const built = {
  MessageThreads,
  LoginWithEmailScreen,
  LoginHomeScreen,
  SplashScreen,
};

export const screens = {...notBuiltYet, ...built};
