import {Component} from 'react';
import {Image, StatusBar, StyleSheet, View} from 'react-native';
import {StackActions} from '@react-navigation/native';
import type {StackScreenProps} from '@react-navigation/stack';
import {AccountManager, accountStore} from '@/database';
import {nothing} from '@/lib/empty';
import {mediaStorage} from '@/lib/mediaStorage';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {hideBootScreen} from '@/platform/bootScreen';
import {isIOS} from '@/platform/flags';
import {clearBadge} from '@/platform/pushNotifications';
import {getInitSyncValue} from '@/store/loginConstants';
import {openMain} from './openMain';

interface Params {
  /** From the link that has opened the app. */
  customData?: string;
  /** Another account is being signed in: whoever does that leads on from here. */
  isSwitching?: boolean;
}
type Props = StackScreenProps<Record<string, Params | undefined>>;

const SHOWN_FOR_MS = 1000;

/** Shows the logo while the stored session is read, and leads to the Main screen or to the sign-in. */
export class SplashScreen extends Component<Props> {
  private timer?: ReturnType<typeof setTimeout>;
  private isOpen = false;

  componentDidMount() {
    this.isOpen = true;
    hideBootScreen();
    // A link can bring a text of this name, but not `true`.
    if (this.props.route.params?.isSwitching === true || this.returnToMain()) return;
    this.timer = setTimeout(() => void this.restoreSession(), SHOWN_FOR_MS);
  }

  componentWillUnmount() {
    this.isOpen = false;
    clearTimeout(this.timer);
  }

  /** A link can open this screen over a Main screen that is already at work: there must never be two. */
  private returnToMain(): boolean {
    const app = this.props.navigation.getParent();
    const {routes, index} = app?.getState() ?? {routes: [], index: 0};
    const main = routes.findIndex(({name}) => name === ROUTE_NAMES.MAIN);
    if (main === -1 || !AccountManager.getCurrentAccount()) return false;
    app?.dispatch(StackActions.pop(index - main));
    return true;
  }

  private async restoreSession() {
    accountStore.upsertServer().catch(nothing);
    const {user, authorization} = await accountStore.getUserAndAuthInfo();
    const syncState = await getInitSyncValue();
    // The flag is there from the start of a first sync on.
    const initSync = syncState !== undefined && syncState !== 'true';
    if (!this.isOpen) return;

    if (user && authorization) {
      AccountManager.prepareAccount(user, authorization);
      void mediaStorage.configureZolvaContainer(user.id);
    }
    if (user && authorization?.accessToken) {
      openMain({initSync, notifcustomData: this.props.route.params?.customData ?? null});
    } else {
      this.props.navigation.replace(ROUTE_NAMES.LOGIN_HOME);
      clearBadge().catch(nothing);
    }
  }

  render() {
    return (
      <View style={styles.screen}>
        {isIOS && <StatusBar barStyle="dark-content" />}
        <Image
          source={require('@/assets/welcome_logo.png')}
          style={styles.logo}
          accessibilityLabel="Plenvo"
        />
      </View>
    );
  }
}

const styles = StyleSheet.create({
  screen: {flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: 'white'},
  logo: {width: 120, height: 120, resizeMode: 'contain'},
});
