import {useState, type ReactNode} from 'react';
import {Pressable, StyleSheet} from 'react-native';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {Text} from './Text';

interface Props<T> {
  items: readonly T[];
  /** How many show at first. */
  first?: number;
  children: (item: T, index: number) => ReactNode;
}

const AT_ONCE = 100;

/** Rows among other things on a page, which others may have filled with thousands: more come when the reader wants them. */
export function FirstItems<T>({items, first = AT_ONCE, children}: Props<T>) {
  const [count, setCount] = useState(first);
  const isWhole = count >= items.length;
  return (
    <>
      {items.slice(0, count).map(children)}
      {items.length > first && (
        <Pressable
          accessibilityRole="button"
          onPress={() => setCount(isWhole ? first : count + AT_ONCE)}
          style={styles.more}
        >
          <Text style={styles.link}>{isWhole ? 'See less' : 'See more'}</Text>
        </Pressable>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  more: {minHeight: 44, justifyContent: 'center', alignSelf: 'flex-start'},
  link: {fontSize: normalize(14), color: colors.blue},
});
