import {useEffect, useMemo, useRef, useState} from 'react';
import {FlatList, Pressable, StyleSheet, View, type TextInput} from 'react-native';
import {useSelector} from 'react-redux';
import {Icon} from '@/components/Icon';
import {SearchBox} from '@/components/SearchBox';
import {SvgIcon} from '@/components/SvgIcon';
import {Text} from '@/components/Text';
import {databaseManager, type QueryItems} from '@/database';
import {t} from '@/i18n';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import type {RootState} from '@/store/rootReducer';
import {FilterPages, SCREENFUL} from '../list/loadMoreBoards';
import {countLoaded} from '../list/threadQuery';
import {ThreadWatch, type Thread, type ThreadSource} from '../list/watchThreads';
import type {Destination} from './destination';
import {DestinationRow} from './DestinationRow';
import {useSending, type Send} from './useSending';

interface Props {
  /** The newest boards, or those that a text finds. Must remain the same function while it gives the same. */
  sourceOf: (text: string) => ThreadSource<Destination>;
  /** How far the server's list is loaded. */
  filter?: QueryItems;
  /** Asks for the page that begins there. */
  loadMoreBoards?: (offset: number) => void;
  send: Send;
  /** A board that shows "Sent" can be sent to again. */
  canRepeat?: boolean;
  onNewChat: () => void;
  placeholder: string;
  maxLength?: number;
  autoFocus?: boolean;
  /** Stands above the boards. */
  heading?: string;
  /** Says so when there is nothing to choose from. */
  tellsEmpty: boolean;
}

const FOCUS_MS = 100;

/** The chats and rooms to send something to, newest first as it opens, with a search that answers while typing. */
export function DestinationPicker({
  sourceOf,
  filter,
  loadMoreBoards,
  send,
  canRepeat = false,
  onNewChat,
  placeholder,
  maxLength,
  autoFocus = false,
  heading,
  tellsEmpty,
}: Props) {
  const [text, setText] = useState('');
  const [threads, setThreads] = useState<Thread<Destination>[]>();
  const isLoading = useSelector(
    ({messageThreadList}: RootState) => messageThreadList.messageThreadListLoading,
  );
  const [pages] = useState(() => new FilterPages());
  const watch = useRef<ThreadWatch<Destination>>(undefined);
  const box = useRef<TextInput>(null);
  const {sent, press} = useSending(send, !canRepeat);

  const source = useMemo(() => sourceOf(text), [sourceOf, text]);
  useEffect(() => {
    // What an earlier text has found stays until the answer is there, and its late answers are dropped.
    const started = new ThreadWatch(databaseManager.active, source, found =>
      setThreads(found.filter(({row}) => row.title || row.subtitle)),
    );
    // Every "Send" goes out at once: no row may slide under the finger.
    started.holdOrder();
    watch.current = started;
    return () => started.stop();
  }, [source]);

  useEffect(() => {
    if (!autoFocus) return;
    // A browser would scroll to a box that is still sliding in, and leave the sheet around it askew.
    const focus = () =>
      (box.current as {focus(options?: FocusOptions): void} | null)?.focus({preventScroll: true});
    const timer = setTimeout(focus, FOCUS_MS);
    return () => clearTimeout(timer);
  }, [autoFocus]);

  const showMore = async () => {
    watch.current?.makeRoom();
    if (!filter || !loadMoreBoards) return;
    if (!isLoading) pages.asked(filter);
    loadMoreBoards(await countLoaded(databaseManager.active, filter));
  };
  useEffect(() => {
    const isShort = !!threads && !text && threads.length < SCREENFUL;
    if (isShort && !isLoading && filter && pages.canGoOn(filter)) void showMore();
    // After a page, or when the boards are first there.
    // eslint-disable-next-line react-hooks/exhaustive-deps
  }, [isLoading, threads]);

  return (
    <View style={styles.picker}>
      <SearchBox
        ref={box}
        value={text}
        onChangeText={setText}
        placeholder={placeholder}
        maxLength={maxLength}
      />
      <Pressable
        accessibilityRole="button"
        onPress={onNewChat}
        style={({pressed}) => [styles.newChat, pressed && styles.pressed]}
      >
        <View style={styles.badge}>
          <SvgIcon name="Specific" width={24} height={24} />
        </View>
        <Text translate style={styles.newChatText}>
          Start a new Chat
        </Text>
        <Icon name="Right_Direction" size={normalize(16)} color={colors.zolvaGray} />
      </Pressable>
      {heading && (
        <Text translate accessibilityRole="header" style={styles.heading}>
          {heading}
        </Text>
      )}
      <FlatList
        data={threads}
        extraData={sent}
        renderItem={({item: {board, row}}) => (
          <DestinationRow board={board} row={row} isSent={!!sent.get(board.id)} onSend={press} />
        )}
        keyExtractor={({board}) => board.id}
        initialNumToRender={10}
        maxToRenderPerBatch={10}
        windowSize={50}
        removeClippedSubviews
        keyboardShouldPersistTaps="handled"
        onEndReached={showMore}
        onEndReachedThreshold={0.1}
        contentContainerStyle={styles.content}
        ListEmptyComponent={
          threads && tellsEmpty ? <Text style={styles.empty}>{t('No match found!')}</Text> : null
        }
      />
    </View>
  );
}

const styles = StyleSheet.create({
  picker: {flex: 1, backgroundColor: 'white'},
  newChat: {flexDirection: 'row', alignItems: 'center', gap: 12, height: 60, paddingHorizontal: 16},
  pressed: {backgroundColor: '#F1F3F4'},
  badge: {
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.blueLight,
  },
  newChatText: {flex: 1, fontSize: normalize(16), fontWeight: '500', color: colors.color_202124},
  heading: {
    paddingHorizontal: 16,
    paddingTop: 10,
    paddingBottom: 6,
    fontSize: normalize(14),
    fontWeight: '600',
    color: colors.zolvaGray,
  },
  content: {paddingBottom: 30},
  empty: {paddingTop: 32, textAlign: 'center', fontSize: normalize(15), color: colors.zolvaGray},
});
