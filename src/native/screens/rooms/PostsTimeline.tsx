import {createRef} from 'react';
import {StyleSheet, View} from 'react-native';
import {BoardList, PAGE, type RowMarks} from '@/components/board/BoardList';
import {Loader} from '@/components/Loader';
import {Timers} from '@/components/Timers';
import {goWhenStored} from '@/components/board/goWhenStored';
import {OlderPages} from '@/components/board/OlderPages';
import {AudioPlayer} from '@/components/message/AudioPlayer';
import {DateChangeTimeline, unreadMessageTitle} from '@/components/message/DateChangeTimeline';
import PostComponent from '@/components/message/PostComponent';
import type {ReactionType} from '@/components/message/reactions';
import {ZolvaReactComponent} from '@/components/ZolvaReactComponent';
import type {Boards, Posts} from '@/database';
import {getTimeline} from '@/lib/dates';
import {discussionActions} from '@/store/actions/discussion';
import {threadActions} from '@/store/actions/threadList';
import {dispatch} from '@/store/storeRef';
import {postsOfRoom, type PostItem} from './postTimelines';
import {ReactionSheet} from './ReactionSheet';

interface Props {
  board: Boards;
  /** The people who can be mentioned. */
  members: readonly unknown[];
  canSendPost: boolean;
  loadingMore: boolean;
  searchMode: boolean;
  /** A search has opened the room at this post. */
  searchPostId?: string;
  /** The posts have been read or have changed. */
  onPosts: (count: number) => void;
  /** Missing where nothing can be written. */
  onEditClicked?: (post: Posts) => void;
  onRetryClick: (post: Posts) => void;
}

interface State {
  rows?: readonly PostItem[];
  /** The server hasn't answered yet. */
  isOpening: boolean;
  /** Whether the server has older posts; nothing before its first answer. */
  hasOlder?: boolean;
}

const serverIdOf = ({post}: PostItem) => post.postId;
const timeOf = ({post}: PostItem) => post.deliveredOn;
const dayOf = (post?: Posts) => getTimeline(post?.deliveredOn, 'message');

/** A neighbour whose author isn't known can't tell whether a run of posts goes on. */
const neighbour = (other: Posts | undefined, post: Posts) => (other?.author.id ? other : post);

/** The posts of an open room, the newest at the bottom. */
export class PostsTimeline extends ZolvaReactComponent<Props, State> {
  state: State = {isOpening: true};
  private timeline = postsOfRoom(this.props.board.id, rows => {
    this.setState({rows});
    this.props.onPosts(rows.length);
  });
  private list = createRef<BoardList<PostItem>>();
  private reactionSheet = createRef<ReactionSheet>();
  private audioPlayer = new AudioPlayer();
  private timers = new Timers();
  private isAskingForNewest = false;
  private olderPages = new OlderPages({
    limit: PAGE,
    sent: this.timeline.sent,
    request: (page, onStored) => dispatch(discussionActions.getAllPosts({...this.room, ...page}, onStored)),
    goOn: () => this.timers.later(0, this.requestOlder),
  });

  componentDidMount() {
    this.requestNewest();
    if (this.props.searchPostId) this.goToPost(this.props.searchPostId);
  }
  componentWillUnmount() {
    this.timers.end();
    this.timeline.close();
    void this.audioPlayer.stop();
    super.componentWillUnmount();
  }

  private get room() {
    const {_id: rId, wsId} = this.props.board;
    return {wsId, rId};
  }

  // Paging

  requestNewest = () => {
    if (this.isAskingForNewest) return;
    this.isAskingForNewest = true;
    const page = {...this.room, offset: 0, limit: PAGE};
    dispatch(
      discussionActions.getAllPosts(page, hasOlder => {
        this.isAskingForNewest = false;
        this.setState({isOpening: false, ...(hasOlder !== undefined && {hasOlder})});
      }),
    );
  };

  private requestOlder = () => {
    const {items, isAtNewest} = this.timeline.window;
    const {hasOlder} = this.state;
    if (!isAtNewest) this.requestAround(items.at(-1), -1);
    else if (hasOlder === undefined) this.requestNewest();
    else if (hasOlder && !this.props.loadingMore) this.olderPages.ask();
  };
  private requestNewer = () => this.requestAround(this.timeline.window.items[0], 1 - PAGE);
  private requestAround(post: Posts | undefined, offset: number) {
    if (post) this.askForPost(post.postId, offset);
  }
  private askForPost(postId: string, offset: number) {
    dispatch(threadActions.getGoToPost({rId: this.room.rId, postId, offset, limit: PAGE}));
  }

  // Going to posts

  goIndex = (index: number) => void this.list.current?.goIndex(index);
  /** A post that isn't stored is fetched with those around it. */
  goToPost = (serverId: string) => {
    const go = () => this.list.current?.goTo({serverId});
    void go()?.then(isThere => {
      if (isThere) return;
      this.askForPost(serverId, -PAGE / 2);
      void goWhenStored(go, this.timers);
    });
  };
  search = (text: string) => void this.list.current?.search(text);
  goToHit = () => this.list.current?.goToHit();

  private openReactions = (post: Posts, reaction: ReactionType) =>
    void this.reactionSheet.current?.open(post, reaction);

  private renderRow = ({post, older, newer}: PostItem, {isReached, isHit, isFirstUnread}: RowMarks) => {
    const {board, members, canSendPost, searchPostId, onEditClicked, onRetryClick} = this.props;
    const day = dayOf(post);
    const isSearched = isHit || (isReached && post.postId === searchPostId);
    return (
      <View>
        {!day.includes('1970') && (!older || day !== dayOf(older)) && (
          <View style={styles.gap}>
            <DateChangeTimeline title={Number(post.deliveredOn)} />
          </View>
        )}
        {isFirstUnread && (
          <View style={styles.gap}>
            <DateChangeTimeline title={unreadMessageTitle} />
          </View>
        )}
        <View style={isReached && styles.reached}>
          <PostComponent
            post={post}
            nextPost={isFirstUnread ? undefined : neighbour(older, post)}
            prevPost={neighbour(newer, post)}
            boardId={board._id}
            titleName={board.name}
            onEditClicked={onEditClicked}
            onEmojiClick={this.openReactions}
            onRetryClick={onRetryClick}
            audioPlayer={this.audioPlayer}
            universalSearch
            searchPostId={isSearched ? post.postId : ''}
            contactData={members}
            canSendPost={canSendPost}
          />
        </View>
      </View>
    );
  };

  render() {
    const {board, members, canSendPost, loadingMore, searchMode} = this.props;
    const {rows, isOpening, hasOlder} = this.state;
    return (
      <View style={styles.fill}>
        <BoardList
          ref={this.list}
          source={this.timeline}
          rows={rows}
          renderRow={this.renderRow}
          drawnWith={`${canSendPost} ${members.length}`}
          serverIdOf={serverIdOf}
          timeOf={timeOf}
          unreadCount={board.unreadCount}
          openedAt={Number(board.sortTime ?? 0)}
          onOlder={this.requestOlder}
          onNewer={this.requestNewer}
          hasOlder={hasOlder ?? isOpening}
          isLoadingOlder={loadingMore || isOpening}
          isSearching={searchMode}
        />
        {isOpening && rows?.length === 0 && (
          <View style={styles.over}>
            <Loader />
          </View>
        )}
        <ReactionSheet ref={this.reactionSheet} />
      </View>
    );
  }
}

const styles = StyleSheet.create({
  fill: {flex: 1, backgroundColor: 'white'},
  over: {...StyleSheet.absoluteFill, pointerEvents: 'none'},
  gap: {marginBottom: 5},
  reached: {backgroundColor: '#E7F1FF'},
});
