import {useCallback, useEffect, useMemo, useRef, useState} from 'react';
import {FlatList, ScrollView, StyleSheet, View} from 'react-native';
import type {NavigationProp, RouteProp} from '@react-navigation/native';
import {SafeAreaView} from 'react-native-safe-area-context';
import {useDispatch, useSelector} from 'react-redux';
import {Boundary, CantBeShown} from '@/components/Boundary';
import {Avatar} from '@/components/Avatar';
import {ComposeBar} from '@/components/compose/ComposeBar';
import type {ComposedData} from '@/components/compose/composeData';
import {BoardDraft} from '@/components/compose/drafts';
import {Header} from '@/components/Header';
import {KeyboardAwareContainer} from '@/components/KeyboardAwareContainer';
import {LoadFailed} from '@/components/LoadFailed';
import {Loader} from '@/components/Loader';
import {HtmlText} from '@/components/message/HtmlText';
import {Text} from '@/components/Text';
import {useBackOnline} from '@/components/useBackOnline';
import {accountStore} from '@/database';
import {t} from '@/i18n';
import {colors} from '@/lib/colors';
import {getTimeline} from '@/lib/dates';
import {fullName} from '@/lib/names';
import {momentOf, objectsOf} from '@/lib/fromOthers';
import {generateId, timeUuid} from '@/lib/ids';
import {normalize} from '@/lib/normalize';
import {knowledgeActions, type DocReply} from '@/store/actions/knowledge';
import type {OnEnd} from '@/store/reducer';
import type {RootState} from '@/store/rootReducer';
import {commentBody, isWritten, type DocComment} from './docComment';
import {DocCommentItem} from './DocCommentItem';

interface Props {
  navigation: NavigationProp<any>;
  route: RouteProp<Record<string, {commentData: DocComment}>>;
}

const Reply = ({item: {author, createdOn, components}}: {item: DocComment}) => (
  <View style={styles.reply}>
    <Avatar
      rad={32}
      name={author?.fN}
      color={author?.color ?? author?.profColour}
      profileIcon={author?.icon}
      userId={author?.id}
    />
    <View style={styles.content}>
      <View style={styles.header}>
        <Text numberOfLines={1} style={styles.author}>
          {fullName(author)}
        </Text>
        <Text style={styles.time}>{getTimeline(createdOn, 'thread')}</Text>
      </View>
      <HtmlText>{components?.[0]?.componentBody}</HtmlText>
    </View>
  </View>
);
const Line = () => <View style={styles.line} />;

/** The id of the reply that was last tried and not answered, by its writer and comment: it may have arrived. */
const unanswered = new Map<string, string>();

/** Servers may begin with the newest. */
const repliesIn = (answer: unknown) =>
  (objectsOf<DocComment>(answer) ?? [])
    .filter(isWritten)
    .sort((one, other) => (momentOf(one.createdOn) ?? 0) - (momentOf(other.createdOn) ?? 0));

/** One comment on a document with the replies to it. */
export function DocCommentReplyScreen({navigation, route}: Props) {
  const dispatch = useDispatch();
  const {commentData} = route.params;
  const {boardId, postId} = commentData;
  const {docComments, docCommentReply: answer} = useSelector(({knowledge}: RootState) => knowledge);
  const comment =
    objectsOf<DocComment>(docComments?.posts)?.find(known => known.postId === postId) ?? commentData;
  const place = `reply of ${accountStore.getUserId()} to ${postId}`;
  const [hasFailed, setFailed] = useState(false);
  const list = useRef<FlatList<DocComment>>(null);
  const bar = useRef<ComposeBar>(null);
  const isAnswered = answer?.postId === postId;
  const all = isAnswered ? answer.comments : undefined;
  const replies = useMemo(() => repliesIn(all), [all]);

  const load = useCallback(() => {
    setFailed(false);
    dispatch(knowledgeActions.getReplies({boardId, postId}, () => setFailed(true)));
  }, [dispatch, boardId, postId]);
  useEffect(load, [load]);
  useBackOnline(() => {
    if (hasFailed) load();
  });

  /** The reply that seemed lost, if its text is this one or if it isn't there. */
  const arrived = replies.find(({clientId}) => clientId && clientId === unanswered.get(place));
  const hasArrived = (text: string) => arrived?.components?.[0]?.componentBody === commentBody(text.trim());
  useEffect(() => {
    if (arrived && bar.current && hasArrived(bar.current.inputTextValue)) bar.current.setText();
    // eslint-disable-next-line react-hooks/exhaustive-deps -- once, when it comes
  }, [arrived]);

  const send = (data: ComposedData) => {
    const {text = ''} = data;
    const tried = arrived && !hasArrived(text) ? undefined : unanswered.get(place);
    const clientId = tried ?? timeUuid();
    const reply: DocReply = {
      clientId,
      classification: 'POSTS',
      mentions: [],
      hashTag: [],
      linkPreviews: [],
      components: [
        {componentId: generateId(), componentType: 'text', componentBody: commentBody(text.trim())},
      ],
    };
    unanswered.delete(place);
    const draft = new BoardDraft();
    const onEnd: OnEnd = outcome => {
      if (outcome === 'done') return;
      unanswered.set(place, clientId);
      if (bar.current) return bar.current.giveBack({type: 'text', text});
      draft.change(place, text);
      void draft.leave();
    };
    dispatch(knowledgeActions.addReply({boardId, postId}, reply, onEnd));
  };

  return (
    <KeyboardAwareContainer style={styles.fill}>
      <SafeAreaView style={styles.fill}>
        <Header navigation={navigation} title="Comments" goBack />
        <ScrollView bounces={false} style={styles.comment}>
          <DocCommentItem item={comment} showReplies={false} />
        </ScrollView>
        <FlatList
          ref={list}
          style={styles.fill}
          data={replies}
          ListEmptyComponent={
            isAnswered ? undefined : hasFailed ? <LoadFailed what="The replies" onRetry={load} /> : <Loader />
          }
          keyExtractor={(reply, at) => reply.postId ?? String(at)}
          renderItem={({item}) => (
            <Boundary instead={<CantBeShown what="comment" />}>
              <Reply item={item} />
            </Boundary>
          )}
          ItemSeparatorComponent={Line}
          showsVerticalScrollIndicator={false}
          onContentSizeChange={() => list.current?.scrollToEnd()}
        />
        <ComposeBar
          ref={bar}
          boardDataId={place}
          placeholder={t('Reply')}
          isShowAttach={false}
          isShowAudio={false}
          onSendButtonClick={send}
        />
      </SafeAreaView>
    </KeyboardAwareContainer>
  );
}

const styles = StyleSheet.create({
  fill: {flex: 1, backgroundColor: 'white'},
  // A long one leaves room for the replies.
  comment: {flexGrow: 0, flexShrink: 0, maxHeight: '45%'},
  reply: {flexDirection: 'row', gap: 10, padding: 16},
  content: {flex: 1, gap: 4},
  header: {flexDirection: 'row', alignItems: 'center', gap: 8},
  author: {flexShrink: 1, fontSize: normalize(16), fontWeight: '500', color: colors.color_202124},
  time: {fontSize: normalize(12), color: colors.zolvaGray},
  line: {height: 1, backgroundColor: '#E4E5E7'},
});
