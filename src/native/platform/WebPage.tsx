import {StyleSheet} from 'react-native';
import {WebView} from 'react-native-webview';

/** A web page that fills the room it is given. */
export const WebPage = ({url}: {url: string}) => <WebView source={{uri: url}} style={styles.page} />;

const styles = StyleSheet.create({page: {flex: 1}});
