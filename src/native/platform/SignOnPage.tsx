import type {ReactElement} from 'react';
import {StyleSheet} from 'react-native';
import {LastingWebView} from './LastingWebView';

interface Props {
  url: string;
  /** The address, of the app's own scheme, to which the page leads back in the end. */
  redirectTo: string;
  onRedirect: (address: string) => void;
  /** Shown until the page is there. */
  loader: ReactElement;
}

/** A sign-in page of someone else. It keeps nothing, so that the next person starts with an empty form. */
export const SignOnPage = ({url, redirectTo, onRedirect, loader}: Props) => (
  <LastingWebView
    source={{uri: url}}
    style={styles.page}
    incognito
    startInLoadingState
    renderLoading={() => loader}
    // Any other scheme is handed to the system, where another app could listen.
    originWhitelist={['http://*', 'https://*', `${redirectTo}*`]}
    onShouldStartLoadWithRequest={({url: address}) => {
      if (!address.startsWith(redirectTo)) return true;
      onRedirect(address);
      return false;
    }}
  />
);

const styles = StyleSheet.create({page: {flex: 1}});
