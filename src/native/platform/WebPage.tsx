import {StyleSheet} from 'react-native';
import {LastingWebView} from './LastingWebView';

/** A web page that fills its parent. */
export const WebPage = ({url}: {url: string}) => <LastingWebView source={{uri: url}} style={styles.page} />;

const styles = StyleSheet.create({page: {flex: 1}});
