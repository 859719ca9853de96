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

/** Stands at a gap in a list: a loader, or an error if the page couldn't be loaded. */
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
 * Stands below the newest item after the newest page has failed to load: an error, or a loader during the
 * next try. It fits into the free space there, so no row moves. It is empty while the phone is offline,
 * because a banner then says so.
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
