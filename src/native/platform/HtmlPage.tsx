import {StyleSheet} from 'react-native';
import type {ShouldStartLoadRequest} from 'react-native-webview/lib/WebViewTypes';
import {LastingWebView} from './LastingWebView';
import {openLink} from './links';

interface Props {
  /** A whole document, already free of scripts; its own content policy forbids the rest. */
  html: string;
  /** Tells the height of the whole page in its own pixels, once it has loaded. */
  onHeight: (height: number) => void;
}

const MEASURE = `
  (function () {
    function tell() {
      setTimeout(function () {
        window.ReactNativeWebView.postMessage(String(document.documentElement.scrollHeight));
      }, 500);
    }
    if (document.readyState === 'complete') tell();
    else window.addEventListener('load', tell);
  })();
  true;`;

/** Android loads what isn't refused within a quarter of a second, in place of the e-mail: the page itself hands it over. */
const HAND_OVER_LINKS = `
  document.onclick = function (event) {
    var link = event.target.closest('a[href^="http" i], a[href^="mailto:" i], a[href^="tel:" i]');
    if (!link) return;
    event.preventDefault();
    window.ReactNativeWebView.postMessage(link.href);
  };
  true;`;

/** The page itself loads; a link that the user taps opens in the phone's browser; nothing else does. */
function mayLoad({url, navigationType}: ShouldStartLoadRequest): boolean {
  if (/^(about|data):/.test(url)) return true;
  // Android doesn't tell what asks; without scripts, frames and refreshes it can only be a tap.
  if (!navigationType || navigationType === 'click') void openLink(url);
  return false;
}

/** Shows HTML that others wrote, as tall as its host makes it. */
export const HtmlPage = ({html, onHeight}: Props) => (
  <LastingWebView
    source={{html}}
    style={styles.page}
    originWhitelist={['*']}
    onShouldStartLoadWithRequest={mayLoad}
    setSupportMultipleWindows={false}
    domStorageEnabled={false}
    allowFileAccess={false}
    thirdPartyCookiesEnabled={false}
    incognito
    injectedJavaScriptBeforeContentLoaded={HAND_OVER_LINKS}
    injectedJavaScript={MEASURE}
    onMessage={({nativeEvent: {data}}) => {
      const height = parseInt(data, 10);
      if (height > 0) onHeight(height);
      if (Number.isNaN(height)) void openLink(data);
    }}
    scrollEnabled={false}
    automaticallyAdjustContentInsets={false}
    startInLoadingState
  />
);

const styles = StyleSheet.create({page: {backgroundColor: 'transparent'}});
