import {StyleSheet} from 'react-native';
import type {ShouldStartLoadRequest} from 'react-native-webview/lib/WebViewTypes';
import {LastingWebView} from './LastingWebView';
import {openLink} from './links';

/** iOS makes a page of an Office file, with addresses of its own. A link in it opens in the phone's browser. */
function mayLoad({url}: ShouldStartLoadRequest): boolean {
  if (/^(file|about|x-apple-ql-id\d*):/.test(url)) return true;
  void openLink(url);
  return false;
}

/** A document of this phone that fills the room it is given; for the kinds that `showsDocument` names. */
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
