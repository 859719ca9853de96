import {StyleSheet} from 'react-native';
import type {ShouldStartLoadRequest} from 'react-native-webview/lib/WebViewTypes';
import {LastingWebView} from './LastingWebView';
import {openLink} from './links';

/**
 * Allows only the document itself. iOS converts some documents to web pages, which have URLs of their own.
 * Links in the document open outside the app.
 */
function mayLoad({url}: ShouldStartLoadRequest): boolean {
  if (/^(file|about|x-apple-ql-id\d*):/.test(url)) return true;
  void openLink(url);
  return false;
}

/** Shows a document that is stored on the phone. `showsDocument` tells which file types it supports. */
export const DocumentPage = ({uri}: {uri: string}) => (
  <LastingWebView
    source={{uri}}
    originWhitelist={['*']}
    onShouldStartLoadWithRequest={mayLoad}
    allowingReadAccessToURL={uri}
    style={styles.page}
  />
);

const styles = StyleSheet.create({page: {...StyleSheet.absoluteFill, backgroundColor: 'black'}});
