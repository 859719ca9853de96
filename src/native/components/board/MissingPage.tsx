import {useEffect, useState} from 'react';
import {Pressable, StyleSheet, View} from 'react-native';
import {colors} from '@/lib/colors';
import {onReachability} from '@/platform/reachability';
import {LoadFailed} from '../LoadFailed';
import {Loader} from '../Loader';
import {Text} from '../Text';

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

/**
 * Stands below the newest stored item while it isn't known whether there are newer ones, and is low enough for the space
 * that is always free there. Without a connection the app says so above.
 */
export function MissingNewest({what, hasFailed, onRetry}: Props) {
  const [isOnline, setIsOnline] = useState(false);
  useEffect(() => onReachability(setIsOnline), []);
  if (!isOnline) return null;
  if (!hasFailed) return <Loader size="small" />;
  return (
    <View style={styles.newest}>
      <Text numberOfLines={1} accessibilityLiveRegion="polite" style={styles.text}>
        Newer {what} could not be loaded.
      </Text>
      <Pressable accessibilityRole="button" hitSlop={8} onPress={onRetry} style={styles.retry}>
        <Text style={styles.retryText}>Try again</Text>
      </Pressable>
    </View>
  );
}

const styles = StyleSheet.create({
  page: {alignItems: 'center', paddingBottom: 4},
  loader: {height: 40, justifyContent: 'center'},
  newest: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 8,
  },
  text: {flexShrink: 1, color: colors.zolvaGray},
  retry: {height: '100%', justifyContent: 'center', paddingHorizontal: 8},
  retryText: {color: colors.blue, fontWeight: 'bold'},
});
