import {useState, type Ref} from 'react';
import {AppState} from 'react-native';
import {WebView, type WebViewProps} from 'react-native-webview';

const SHORT_LIFE_MS = 5000;

/**
 * A web view that restarts its page when the phone has ended it. Phones do this to save memory, mostly while
 * the app is in the background, and leave a blank page. `reload()` isn't used, because it would request a
 * page that came from an HTML text from the web, and would submit a form again.
 */
export function LastingWebView(props: WebViewProps & {ref?: Ref<WebView>}) {
  const [startedAt, setStartedAt] = useState(Date.now);
  const restart = () => {
    const now = Date.now();
    // Don't restart a page that ends within seconds. It probably needs too much memory and would end again.
    if (AppState.currentState !== 'active' || now - startedAt > SHORT_LIFE_MS) setStartedAt(now);
  };
  return (
    <WebView
      key={startedAt}
      // Otherwise Android would give every page the location without asking, once the app itself may use it.
      geolocationEnabled={false}
      {...props}
      onContentProcessDidTerminate={restart}
      onRenderProcessGone={restart}
    />
  );
}
