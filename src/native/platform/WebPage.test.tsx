import {JSDOM} from 'jsdom';
import {Linking} from 'react-native';
import {render} from '@testing-library/react-native';
import {WebPage} from './WebPage';

const mockPage = jest.fn();
jest.mock('react-native-webview', () => ({WebView: (props: object) => void mockPage(props)}));

test('only a tap on an e-mail or phone link opens another app', () => {
  const openURL = jest.spyOn(Linking, 'openURL').mockResolvedValue(undefined);
  render(<WebPage url="https://a.test/privacy" />);
  const props = mockPage.mock.lastCall![0];
  const postMessage = (data: string) => props.onMessage({nativeEvent: {data}});

  const {document} = new JSDOM(
    '<a href="mailto:a@a.test"><b>Write</b></a><a href="tel:+123"><i>Call</i></a><a href="/terms"><u>Terms</u></a>',
    {url: 'https://a.test/'},
  ).window;
  // Events of jsdom are never trusted, so the test calls the script's listener itself.
  let onClick = (_event: object) => {};
  const page = {addEventListener: (_name: string, listener: typeof onClick) => (onClick = listener)};
  new Function('document', 'window', props.injectedJavaScript)(page, {ReactNativeWebView: {postMessage}});
  const click = (tag: string, isTrusted = true) => {
    const event = {
      isTrusted,
      target: document.querySelector(tag),
      defaultPrevented: false,
      preventDefault: () => void (event.defaultPrevented = true),
    };
    onClick(event);
    return event.defaultPrevented;
  };
  expect([click('b'), click('i'), click('u'), click('b', false)]).toEqual([true, true, false, false]);
  postMessage('https://b.test/');

  const mayLoad = (url: string) => props.onShouldStartLoadWithRequest({url});
  expect(['https://a.test/terms', 'mailto:a@a.test', 'intent://b'].map(mayLoad)).toEqual([
    true,
    false,
    false,
  ]);
  expect(openURL.mock.calls).toEqual([['mailto:a@a.test'], ['tel:+123']]);
});
