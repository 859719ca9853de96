import {StyleSheet} from 'react-native';
import {LastingWebView} from './LastingWebView';

const filesOnly = ['file://*'];

/** A document of this phone that fills the room it is given. */
export const PdfPage = ({uri}: {uri: string}) => (
  <LastingWebView
    source={{uri}}
    originWhitelist={filesOnly}
    allowingReadAccessToURL={uri}
    javaScriptEnabled={false}
    style={styles.page}
  />
);

const styles = StyleSheet.create({page: {...StyleSheet.absoluteFill, backgroundColor: 'black'}});
