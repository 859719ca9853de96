import {Component, createRef, type RefObject} from 'react';
import {Pressable, StyleSheet, View} from 'react-native';
import {accountStore, type Posts} from '@/database';
import {decode} from 'he';
import {colors} from '@/lib/colors';
import {getTimeline} from '@/lib/dates';
import {getCurrentScreenData, goBack, navigate} from '@/lib/navigationService';
import {normalize} from '@/lib/normalize';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {showToast} from '@/lib/toast';
import {copyText} from '@/platform/clipboard';
import {discussionActions} from '@/store/actions/discussion';
import {dispatch} from '@/store/storeRef';
import {ActionOptionItem} from '../ActionOptionItem';
import {BottomUpModal} from '../BottomUpModal';
import {BottomUpModalShare} from '../BottomUpModalShare';
import {Icon} from '../Icon';
import {Text} from '../Text';
import {messageBubbleStyles} from './messageBubbleStyles';
import {PostInfo} from './PostInfo';
import {postOptions, type PostOptionId} from './postOptions';
import {PICKER_REACTIONS, reactionRequest, type ReactionType} from './reactions';
import {reminderOptions, type ReminderRequest} from './reminderOptions';

interface Props {
  post: Posts;
  boardId: string;
  isOwn: boolean;
  isEmail: boolean;
  fromCommentSection: boolean;
  remindAt?: number;
  onEditClicked: (post: Posts) => void;
  /** What a tap on the post does. */
  onComment: () => void;
}

interface State {
  /** Nothing is mounted for the many posts whose sheets are never opened. */
  isInUse: boolean;
}

const DELAY_MS = {postInfo: 200, delete: 1000, reminder: 1500};

/** The sheets that belong to one post. */
export class PostSheets extends Component<Props, State> {
  state: State = {isInUse: false};
  private options = createRef<BottomUpModal>();
  private reactions = createRef<BottomUpModal>();
  private reminder = createRef<BottomUpModal>();
  private reminderTime = createRef<BottomUpModal>();
  private info = createRef<BottomUpModalShare>();
  private deletion = createRef<BottomUpModal>();
  private next?: ReturnType<typeof setTimeout>;

  componentWillUnmount() {
    clearTimeout(this.next);
  }

  private open(sheet: RefObject<{open: () => void} | null>) {
    this.setState({isInUse: true}, () => sheet.current?.open());
  }
  openOptions = () => this.open(this.options);
  openReactions = () => this.open(this.reactions);
  openReminderTime = () => this.open(this.reminderTime);

  private openAfter(id: keyof typeof DELAY_MS, sheet: RefObject<{open: () => void} | null>) {
    clearTimeout(this.next);
    this.next = setTimeout(() => this.open(sheet), DELAY_MS[id]);
  }

  private get keys() {
    const {post, boardId} = this.props;
    return {postId: post.postId, wsId: post.wsId, rId: boardId};
  }

  private react = (reaction: ReactionType) => {
    const request = reactionRequest(this.props.post, reaction, accountStore.getUserId());
    dispatch(discussionActions.reactPost(this.keys, request));
    this.options.current?.close();
    this.reactions.current?.close();
  };

  private choose = (id: PostOptionId) => {
    const {post, boardId, onEditClicked, onComment} = this.props;
    switch (id) {
      case 'edit':
        if (post.postType === 'forwarded') return showToast('Not allowed to edit the forwarded post');
        onEditClicked(post);
        break;
      case 'copy_url':
        void copyPost(post).catch(() => {});
        break;
      case 'comment':
        onComment();
        break;
      case 'forward':
        navigate(ROUTE_NAMES.FORWARD_POST, {post, boardId});
        break;
      case 'postInfo':
        dispatch(discussionActions.showPostTraceInfo(this.keys));
        this.openAfter(id, this.info);
        break;
      case 'reminder':
        this.openAfter(id, this.reminder);
        break;
      case 'delete':
        this.openAfter(id, this.deletion);
    }
    this.options.current?.close();
  };

  private remind = (id?: string) => {
    const {post, boardId} = this.props;
    const close = () => this.reminder.current?.close();
    const scheduleAfter = reminderOptions.find(option => option.id === id)?.data;
    if (!scheduleAfter) return close();
    const request: ReminderRequest = {
      resourceType: 'post',
      resourceId: post.postId,
      notificationMessage: 'Reminder on Post',
      scheduleAfter,
      resourceContext: {postId: post.postId, topicId: boardId, teamId: post.wsId},
    };
    dispatch(discussionActions.createReminder({}, request, close));
  };

  private delete = () => {
    const {post, fromCommentSection} = this.props;
    const leave = () => {
      const screen = getCurrentScreenData();
      const isStillShown =
        screen?.name === ROUTE_NAMES.COMMENT_SECTION && screen.params?.post?.postId === post.postId;
      if (fromCommentSection && isStillShown) goBack();
    };
    dispatch(discussionActions.deletePost(this.keys, leave));
    this.deletion.current?.close();
  };

  render() {
    if (!this.state.isInUse) return null;
    const {remindAt} = this.props;
    return (
      <>
        <BottomUpModal ref={this.options}>
          <Reactions onChoose={this.react} />
          <View style={styles.divider} />
          {postOptions(this.props).map(({id, text, icon}) => (
            <ActionOptionItem
              key={id}
              id={id}
              title={text}
              iconName={icon}
              optionSelected={() => this.choose(id)}
            />
          ))}
        </BottomUpModal>
        <BottomUpModal ref={this.reactions}>
          <Reactions onChoose={this.react} />
        </BottomUpModal>
        <BottomUpModal ref={this.reminder}>
          <ActionOptionItem itemType="header" title="Remind in" />
          <View style={styles.divider} />
          {reminderOptions.map(({id, text, icon}) => (
            <ActionOptionItem
              key={id}
              id={id}
              itemType="titleOnly"
              title={text}
              iconName={icon}
              optionSelected={this.remind}
            />
          ))}
        </BottomUpModal>
        <BottomUpModal ref={this.reminderTime}>
          <View style={styles.padded}>
            <Text accessibilityRole="header" style={messageBubbleStyles.reminderHeaderStyle}>
              You will be reminded at
            </Text>
          </View>
          <View style={styles.divider} />
          <View style={styles.padded}>
            <Text style={messageBubbleStyles.reminderTimeStyle}>{getTimeline(remindAt, 'remiderTime')}</Text>
          </View>
        </BottomUpModal>
        <BottomUpModalShare ref={this.info} expandable height={300}>
          <PostInfo onClose={() => this.info.current?.close()} />
        </BottomUpModalShare>
        <BottomUpModal ref={this.deletion}>
          <View style={styles.question}>
            <Text translate accessibilityRole="header" style={styles.questionText}>
              Are you sure?
            </Text>
            <Choice text="Yes, Delete Post" isRed onPress={this.delete} />
            <Choice text="Cancel" onPress={() => this.deletion.current?.close()} />
          </View>
        </BottomUpModal>
      </>
    );
  }
}

/** Puts what is written in the post on the clipboard, as it reads on the screen. */
async function copyPost(post: Posts) {
  const texts = (await post.components.fetch()).filter(({componentType}) => componentType === 'text');
  await copyText(texts.map(({componentBody}) => decode(componentBody ?? '')).join(' '));
}

const Reactions = ({onChoose}: {onChoose: (reaction: ReactionType) => void}) => (
  <View style={styles.reactions}>
    {PICKER_REACTIONS.map(reaction => (
      <Pressable
        key={reaction}
        accessibilityRole="button"
        accessibilityLabel={reaction}
        onPress={() => onChoose(reaction)}
        style={({pressed}) => pressed && styles.pressed}
      >
        <Icon name={reaction} size={normalize(50)} />
      </Pressable>
    ))}
  </View>
);

const Choice = ({text, isRed, onPress}: {text: string; isRed?: boolean; onPress: () => void}) => (
  <Pressable
    accessibilityRole="button"
    onPress={onPress}
    style={({pressed}) => [styles.choice, isRed && styles.red, pressed && styles.pressed]}
  >
    <Text translate style={[styles.choiceText, isRed && styles.white]}>
      {text}
    </Text>
  </Pressable>
);

const styles = StyleSheet.create({
  reactions: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    paddingHorizontal: 20,
    paddingTop: 20,
    paddingBottom: 12,
  },
  divider: {height: 1, backgroundColor: '#EFF0F1'},
  pressed: {opacity: 0.5},
  padded: {paddingHorizontal: 16, paddingVertical: 14},
  question: {padding: 16, paddingTop: 22, gap: 10},
  questionText: {fontSize: normalize(16), color: colors.color_202124, marginBottom: 8},
  choice: {minHeight: 46, borderRadius: 6, alignItems: 'center', justifyContent: 'center'},
  red: {backgroundColor: colors.color_DD3646},
  choiceText: {fontSize: normalize(16), color: colors.color_202124},
  white: {color: 'white'},
});
