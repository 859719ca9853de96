import {StyleSheet, View} from 'react-native';
import {LoadFailed} from '../LoadFailed';
import {Loader} from '../Loader';

const WHAT = {messages: 'The messages', posts: 'The posts', comments: 'The comments'};

interface Props {
  what: keyof typeof WHAT;
  hasFailed: boolean;
  onRetry: () => void;
}

/** Stands in a list where a page of it is on its way, or could not be had. */
export const MissingPage = ({what, hasFailed, onRetry}: Props) => (
  <View style={styles.page}>
    {hasFailed ? (
      <LoadFailed what={WHAT[what]} onRetry={onRetry} />
    ) : (
      <View style={styles.loader}>
        <Loader size="small" />
      </View>
    )}
  </View>
);

const styles = StyleSheet.create({
  page: {alignItems: 'center', paddingBottom: 4},
  loader: {height: 40, justifyContent: 'center'},
});
