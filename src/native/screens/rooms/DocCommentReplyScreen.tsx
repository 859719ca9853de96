import {useEffect, useRef, useState} from 'react';
import {FlatList, StyleSheet, View} from 'react-native';
import type {NavigationProp, RouteProp} from '@react-navigation/native';
import {SafeAreaView} from 'react-native-safe-area-context';
import {useDispatch, useSelector} from 'react-redux';
import {Boundary, CantBeShown} from '@/components/Boundary';
import {Avatar} from '@/components/Avatar';
import {Header} from '@/components/Header';
import {Loader} from '@/components/Loader';
import {HtmlText} from '@/components/message/HtmlText';
import {Text} from '@/components/Text';
import {t} from '@/i18n';
import {colors} from '@/lib/colors';
import {getTimeline} from '@/lib/dates';
import {emptyArray} from '@/lib/empty';
import {fullName} from '@/lib/names';
import {objectsOf} from '@/lib/fromOthers';
import {normalize} from '@/lib/normalize';
import {showToast} from '@/lib/toast';
import {knowledgeActions} from '@/store/actions/knowledge';
import type {RootState} from '@/store/rootReducer';
import {isWritten, type DocComment} from './docComment';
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

/** One comment on a document with the replies to it. */
export function DocCommentReplyScreen({navigation, route}: Props) {
  const dispatch = useDispatch();
  const {commentData} = route.params;
  const {boardId, postId} = commentData;
  const answer = useSelector(({knowledge}: RootState) => knowledge.docCommentReply);
  /** What the store held before: replies to another comment. */
  const old = useRef(answer);
  const [hasFailed, setFailed] = useState(false);
  const list = useRef<FlatList<DocComment>>(null);
  const isAnswered = answer !== old.current;
  const replies = (isAnswered && objectsOf<DocComment>(answer?.comments)) || emptyArray;

  useEffect(() => {
    let isShown = true;
    dispatch(
      knowledgeActions.getReplies({boardId, postId}, () => {
        if (!isShown) return;
        setFailed(true);
        showToast(t('The replies could not be loaded.'));
      }),
    );
    return () => {
      isShown = false;
    };
  }, [dispatch, boardId, postId]);

  return (
    <SafeAreaView style={styles.fill}>
      <Header navigation={navigation} title="Comments" goBack />
      <DocCommentItem item={commentData} showReplies={false} />
      {!isAnswered && !hasFailed ? (
        <Loader />
      ) : (
        <FlatList
          ref={list}
          data={replies.filter(isWritten)}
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
      )}
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  fill: {flex: 1, backgroundColor: 'white'},
  reply: {flexDirection: 'row', gap: 10, padding: 16},
  content: {flex: 1, gap: 4},
  header: {flexDirection: 'row', alignItems: 'center', gap: 8},
  author: {flexShrink: 1, fontSize: normalize(16), fontWeight: '500', color: colors.color_202124},
  time: {fontSize: normalize(12), color: colors.zolvaGray},
  line: {height: 1, backgroundColor: '#E4E5E7'},
});
