import {createRef} from 'react';
import {AppState, BackHandler, Keyboard, StyleSheet, View} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';
import {ComposeBar} from '@/components/compose/ComposeBar';
import type {ComposedData} from '@/components/compose/composeData';
import {EmptyStateView} from '@/components/EmptyStateView';
import {Header} from '@/components/Header';
import {KeyboardAwareContainer} from '@/components/KeyboardAwareContainer';
import {Loader} from '@/components/Loader';
import {RecipientPicker} from '@/components/people/RecipientPicker';
import {ZolvaReactComponent} from '@/components/ZolvaReactComponent';
import type {Boards, Contacts, Messages} from '@/database';
import {BoardsDao, isDeleted} from '@/database/operations';
import {t} from '@/i18n';
import {emptyArray} from '@/lib/empty';
import {getUserId} from '@/lib/currentUser';
import {goBack, navigate} from '@/lib/navigationService';
import {NetworkHeight} from '@/lib/networkHeight';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {showToast} from '@/lib/toast';
import {showAlert} from '@/platform/alert';
import {isAndroid} from '@/platform/flags';
import {ChatOptionsSheet} from '../options/ChatOptionsSheet';
import {backToNotifications} from '@/components/board/backToNotifications';
import {BoardAttention} from '@/components/board/BoardAttention';
import {BoardTyping} from '@/components/board/BoardTyping';
import {BoardWatch} from '@/components/board/BoardWatch';
import {NotAvailable} from '@/components/board/NotAvailable';
import type {ChatOptionsRef} from './chatOptionsHost';
import {connector, type ChatParams, type ChatProps} from './chatProps';
import {ChatSender} from '@/outbox/ChatSender';
import {readEdit} from '@/outbox/edit';
import {takeReply} from '@/outbox/takeReply';
import {Timers} from '@/components/Timers';
import {askForMessages} from '@/components/board/askForPage';
import type {AskForPage} from '@/components/board/History';
import {whenThere} from '@/components/board/whenThere';
import {lastMessageId} from '@/components/board/lastItem';
import {MessagesHeaderView} from './MessagesHeaderView';
import MessagesListView from './MessagesListView';
import MessageSelectionHeader from './MessageSelectionHeader';
import ReplyPreview from './ReplyPreview';

interface State {
  /** The followed chat. The record stays the same object when it changes. */
  board?: Boards;
  board_id?: string;
  /** It isn't stored here, or was deleted meanwhile. */
  isMissing: boolean;
  isNewChat: boolean;
  boardMembers: Contacts[];
  recentMembers: Contacts[];
  typingParticipant?: {id: string};
  multiSelectOn: boolean;
  selectedMessages: readonly Messages[];
  /** The history is being cleared. */
  loading: boolean;
  /** The chat with the chosen person is being looked for. */
  isShowLoder: boolean;
  isShowPlaceHolder: boolean;
  /** The chat that there is with the chosen person shows under the picker. */
  showAutoDrop: boolean;
}

const RELOAD_MS = 500;
const RETURN_MS = 1000;

/** One direct or group chat, or a new one that begins with its first message. */
export class ChatView extends ZolvaReactComponent<ChatProps, State> {
  state: State = {
    board_id: this.params.board_id,
    isMissing: false,
    isNewChat: this.params.isNewChat ?? false,
    boardMembers: emptyArray,
    recentMembers: emptyArray,
    multiSelectOn: false,
    selectedMessages: emptyArray,
    loading: false,
    isShowLoder: false,
    isShowPlaceHolder: false,
    showAutoDrop: false,
  };
  private messagesListViewRef: MessagesListView | null = null;
  private messageCompRef = createRef<ComposeBar>();
  private optionsSheet = createRef<ChatOptionsRef>();
  private sender = new ChatSender();
  private typing = new BoardTyping();
  private watch = new BoardWatch();
  private attention = this.newAttention();
  private timers = new Timers<'reload'>();
  private listeners: {remove: () => void}[] = [];
  private stopFocus?: () => void;
  /** The screen is being left for a private reply, which keeps its target. */
  private replyInPrivateflag = false;

  private get params(): ChatParams {
    return this.props.route.params ?? {};
  }
  private get isParticipantFound(): boolean {
    const {board, isNewChat, isMissing} = this.state;
    return isNewChat || (!isMissing && (board?.type === 'directChat' || !!board?.isMember));
  }

  private whyClosed(): string | undefined {
    const {board} = this.state;
    if (this.isParticipantFound) return undefined;
    return board && isDeleted(board) ? 'This chat isn’t available' : '';
  }

  private newAttention() {
    return new BoardAttention({
      isFocused: () => this.props.navigation.isFocused(),
      board: () => this.state.board,
      hasSeenAll: () => !!this.messagesListViewRef?.isRead,
      lastItemId: lastMessageId,
      markRead: (boardId, markReadMsgId) => this.props.markBoardAsSeen({boardId}, {markReadMsgId}),
    });
  }

  componentDidMount() {
    const {navigation, replyTo, createNewBoard} = this.props;
    // What a chat that this screen covers, or one just left, has begun.
    if (this.props.reply) replyTo();
    if (this.props.nBoardId) createNewBoard();
    void this.subscribeBoard(this.params.board_id);
    if (isAndroid) this.listeners.push(BackHandler.addEventListener('hardwareBackPress', this.backAction));
    this.listeners.push(AppState.addEventListener('change', this.returned));
    this.stopFocus = navigation.addListener('focus', this.returned);
    const {replyPrivateScroll} = this.params;
    if (replyPrivateScroll) {
      this.timers.later(500, () => this.goTo(replyPrivateScroll.messageId));
    }
  }

  componentDidUpdate(before: ChatProps) {
    const {props, params, state} = this;
    const changed = (key: keyof ChatProps) => props[key] !== before[key];
    const isOtherChat = before.route.params?.board_id !== params.board_id;
    if (params.isFromNotification) props.navigation.setParams({isFromNotification: false});
    if ((params.isFromNotification || isOtherChat) && params.board_id) this.switchTo(params.board_id);
    if (changed('refresh_chat_screen') && props.refresh_chat_screen) this.switchTo(props.refresh_chat_screen);
    if (changed('nBoardId') && props.nBoardId && state.isNewChat) this.continueAs(props.nBoardId);
    if (changed('clearChatHistory')) this.setLoading(false);
    if (changed('contactData') && state.isNewChat) this.getBoardForAutoDropDown();
    if (changed('laMod') && state.isNewChat) void this.showFoundChat();
    if (changed('notificationTyping')) this.somebodyTypes();
    if ((changed('reply') || changed('replyPrivate')) && (props.reply || props.replyPrivate)) {
      this.timers.later(500, () => this.messageCompRef.current?.focusOnInput());
    }
  }

  componentWillUnmount() {
    const {replyTo, replyToPrivate, createNewBoard} = this.props;
    for (const listener of this.listeners) listener.remove();
    this.stopFocus?.();
    this.timers.end();
    this.typing.close();
    replyTo();
    if (!this.replyInPrivateflag) replyToPrivate();
    this.attention.left();
    createNewBoard();
    this.watch.stop();
    super.componentWillUnmount();
  }

  // The followed chat

  /** Follows a chat by its local record; `more` is set together with it. */
  private async subscribeBoard(id?: string, more: Partial<State> = {}): Promise<void> {
    if (!id) return;
    const isFound = await this.watch.follow(id, {
      onBoard: (board, isFirst) =>
        this.setState({...(isFirst && more), board} as State, () => this.boardChanged(isFirst)),
      onMembers: boardMembers => this.setState({boardMembers}),
      onRecentMembers: recentMembers => this.setState({recentMembers}, this.checkIsFrom),
      onGone: this.gone,
    });
    if (!isFound) this.setState({isMissing: true});
  }

  private gone = () => {
    // Under the picker it was only proposed: the message makes a new one.
    if (this.state.isNewChat) return this.setState({board: undefined, showAutoDrop: false});
    this.endSelection();
    this.props.searchModeOff();
    this.setState({isMissing: true});
  };

  /** Shows another chat in this screen; what was begun in the old one doesn't reach it. */
  private switchTo(board_id: string) {
    if (board_id !== this.state.board?.id) {
      const {replyTo, replyToPrivate} = this.props;
      replyTo();
      replyToPrivate();
      this.sender = new ChatSender();
      this.attention = this.newAttention();
      this.setState({
        board: undefined,
        boardMembers: emptyArray,
        recentMembers: emptyArray,
        multiSelectOn: false,
        selectedMessages: emptyArray,
        showAutoDrop: false,
      });
    }
    this.setState({isNewChat: false, isMissing: false, board_id});
    void this.subscribeBoard(board_id);
  }

  /** The first message has made the chat: the picker goes, and the rest stays as it is. */
  private continueAs(board_id: string) {
    const state = {isNewChat: false, board_id, showAutoDrop: false, isShowPlaceHolder: false};
    void this.subscribeBoard(board_id, state);
  }

  private changedAt = 0;
  /** The board tells of changes that no event does, such as who has read what. */
  private boardChanged(isFirst: boolean) {
    this.attention.recordAsActive();
    const {laMod, sortTime} = this.state.board!;
    const changedAt = Math.max(+laMod, +sortTime);
    if (!isFirst && changedAt !== this.changedAt) {
      this.timers.after(RELOAD_MS, 'reload', () => this.messagesListViewRef?.refresh());
    }
    this.changedAt = changedAt;
  }
  private askForPage: AskForPage = wish => askForMessages(this.state.board, wish);

  private checkIsFrom = () => {
    if (!this.params.gotoMszId) return;
    this.timers.later(RETURN_MS, () => {
      const {gotoMszId} = this.params;
      if (!gotoMszId) return;
      this.props.navigation.setParams({gotoMszId: null});
      this.goTo(gotoMszId);
    });
  };
  private goTo(messageId: string) {
    void whenThere(() => this.messagesListViewRef, this.timers).then(list =>
      list?.scrollToMessageId(messageId),
    );
  }

  private returned = () => {
    this.messagesListViewRef?.returned();
    this.attention.returned();
  };

  // Typing

  private textDidChange = () => this.typing.tell(this.state.board);
  private somebodyTypes() {
    const id = this.typing.heard(this.props.notificationTyping, this.state.board);
    if (id) this.setState({typingParticipant: {id}});
  }
  private typingAnimationStop = () => this.setState({typingParticipant: {id: ''}});

  // A new chat, and the one that there may be with its only recipient

  private onlyRecipient(): string | undefined {
    const others = (this.props.contactData ?? []).filter(({id}) => id !== getUserId());
    return others.length === 1 ? others[0].id : undefined;
  }

  private getBoardForAutoDropDown() {
    const oneToOneContactId = this.onlyRecipient();
    if (this.state.showAutoDrop) {
      this.watch.stop();
      this.setState({board: undefined, showAutoDrop: false, boardMembers: emptyArray});
    }
    this.setState({isShowPlaceHolder: false, isShowLoder: !!oneToOneContactId});
    if (!oneToOneContactId) return;
    this.props.findOneToOne({oneToOneContactId}, (isShowLoder, text) => {
      if (this.onlyRecipient() !== oneToOneContactId) return;
      this.setState({isShowLoder, isShowPlaceHolder: false});
      if (text) showToast(text, 'long');
    });
  }

  private async showFoundChat() {
    const recipient = this.onlyRecipient();
    const {oneToOneBoardId} = this.props;
    if (!recipient || !oneToOneBoardId) {
      this.setState({isShowLoder: false, isShowPlaceHolder: !!recipient});
      return;
    }
    const board = await BoardsDao.getSingleBoard(oneToOneBoardId);
    if (this.onlyRecipient() !== recipient || !this.state.isNewChat) return;
    this.setState({isShowLoder: false});
    if (!board) return;
    this.replyInPrivateflag = false;
    await this.subscribeBoard(board.id, {board_id: board.id, showAutoDrop: true, isShowPlaceHolder: false});
  }
  private hidePlaceHolder = () => this.setState({isShowPlaceHolder: false});

  // Sending

  private handleEmptyContacts = () =>
    showAlert(t('No recipients'), t('Please add recipients to create the chat'));

  private onSendButtonClick = (data?: ComposedData) => {
    const {contactData = emptyArray} = this.props;
    if (!data) return;
    if (this.state.isNewChat && contactData.length === 0) this.handleEmptyContacts();
    else void this.sendAction(data);
  };

  private async sendAction(data: ComposedData) {
    const {board, isNewChat} = this.state;
    const {contactData, topicName} = this.props;
    const {sender} = this;
    // An edit answers what it has answered: the reply waits for the next message.
    const reply = data.edit ? undefined : takeReply();
    try {
      const composed = {
        data,
        board: isNewChat ? undefined : board,
        recipients: contactData ?? emptyArray,
        topicName,
        replyId: reply?.id,
      };
      const nBoard = await sender.send(composed, this.scrollToLatestMsz);
      if (isNewChat && this.state.isNewChat) this.props.createNewBoard(nBoard.id);
    } catch {
      showToast(t('The message could not be saved. Please try again.'), 'long');
      if (sender !== this.sender) return;
      reply?.giveBack();
      this.messageCompRef.current?.giveBack(data);
    }
  }

  private setReplyToMessage = (message: Messages | null) => {
    const {replyTo, replyToPrivate} = this.props;
    if (message) {
      replyTo(message.id);
      return;
    }
    replyTo();
    replyToPrivate();
  };

  private replyToPrivate = async (message: Messages) => {
    try {
      const {board, contacts}: {board?: Boards; contacts: any[]} = await BoardsDao.findOneToOneBoard({
        message,
      });
      this.replyInPrivateflag = true;
      this.props.replyToPrivate(message.id);
      goBack();
      const chat = board ? {board_id: board.id, isNewChat: false} : {isNewChat: true};
      navigate(ROUTE_NAMES.REPLY_PRIVATE_CHAT, {...chat, contacts});
    } catch {
      // The user stays in this chat.
    }
  };

  private showEditText = async (message: Messages) => {
    const edit = (await this.freeComposeBar()) && (await readEdit(message).catch(() => undefined));
    if (edit && message.board.id === this.state.board?.id) this.messageCompRef.current?.edit(edit);
  };

  // Selecting and forwarding

  private composeBarDiscardAlert = () =>
    new Promise<void>((resolve, reject) => {
      if (!this.messageCompRef.current?.isAudioRecorded()) {
        resolve();
        return;
      }
      showAlert(t('Discard Message'), t('Are you sure you want to discard your changes?'), [
        {text: t('Cancel'), style: 'cancel', onPress: () => reject()},
        {text: t('OK'), onPress: () => resolve()},
      ]);
    });
  private clearComposebar = () => this.messageCompRef.current?.clearAudioFromComposebar('clear');
  /** Answers whether the user goes on, without the voice clip that there may be. */
  private freeComposeBar = () =>
    this.composeBarDiscardAlert().then(
      () => {
        this.clearComposebar();
        return true;
      },
      () => false,
    );

  private forwardMessage = async (selectedMessages: Messages[], boardType?: string) => {
    if (await this.freeComposeBar()) navigate(ROUTE_NAMES.FORWARD_MESSAGE, {selectedMessages, boardType});
  };
  private onPressAction = (selectedMessages: readonly Messages[]) => {
    navigate(ROUTE_NAMES.FORWARD_MESSAGE, {selectedMessages, boardType: this.state.board?.type});
    this.endSelection();
  };
  private startSelection = () => {
    Keyboard.dismiss();
    this.setState({multiSelectOn: true});
  };
  private endSelection = () => this.setState({multiSelectOn: false, selectedMessages: emptyArray});
  private selectionChanged = (selectedMessages: readonly Messages[]) => this.setState({selectedMessages});
  private cancelPressed = () => {
    this.endSelection();
    this.optionsSheet.current?.closeBottomDrawer();
  };

  // Going to messages, and back

  private keepList = (list: MessagesListView | null) => {
    this.messagesListViewRef = list;
  };
  private scrollTo = (messageId: string) => void this.messagesListViewRef?.scrollToMessageId(messageId);
  private scrollToLatestMsz = () => void this.messagesListViewRef?.goIndex(0);
  private gotoMessage = (messageId: string) => this.timers.later(RETURN_MS, () => this.scrollTo(messageId));
  private gotoLatestMessage = () => this.timers.later(RETURN_MS, this.scrollToLatestMsz);

  private backAction = () => {
    if (!this.props.navigation.isFocused()) return false;
    if (this.state.multiSelectOn) this.cancelPressed();
    else if (this.params.isFromNotificationTab) backToNotifications();
    else return false;
    return true;
  };
  private backPress = () => {
    NetworkHeight.getInstance().setNetworkHeight(0);
    if (this.state.multiSelectOn) this.cancelPressed();
    else goBack();
  };

  private openOptions = () => this.optionsSheet.current?.openBottomDrawer();
  private setLoading = (loading: boolean) => this.setState({loading});
  private setSearchMode = (isOn: boolean) => (isOn ? this.props.searchModeOn() : this.props.searchModeOff());
  private findQuoted: MessagesListView['props']['findMessage'] = (messageId, tell) =>
    this.props.replayMessageResolve({messageId}, tell);

  private renderHeader() {
    const {board, board_id, isNewChat, isMissing, boardMembers, recentMembers, multiSelectOn} = this.state;
    if (!board || isMissing) {
      // An existing chat gets its own title in a moment.
      const title = board_id && !isNewChat ? '' : 'New Chat';
      return <Header navigation={this.props.navigation} title={title} goBack />;
    }
    return (
      <MessagesHeaderView
        board={board}
        members={boardMembers}
        recentMembers={recentMembers}
        enableTouch={this.isParticipantFound}
        multiSelectMode={multiSelectOn}
        onPressOptions={this.openOptions}
        onCancelPressOptoions={this.cancelPressed}
        isFromNotificationTab={this.params.isFromNotificationTab}
        gotoMszCB={this.gotoMessage}
        gotoLatestMessageCB={this.gotoLatestMessage}
        backPress={this.backPress}
      />
    );
  }

  private renderList() {
    const {board, isNewChat, isMissing, showAutoDrop, multiSelectOn} = this.state;
    if (isMissing) return <NotAvailable what="chat" />;
    if (!board || (isNewChat && !showAutoDrop)) return <View style={styles.list} />;
    const {searchMode, searchMessageId, messagetraceInfo} = this.props;
    return (
      <MessagesListView
        key={board.id}
        onRef={this.keepList}
        board={board}
        boardId={board._id}
        boardType={board.type}
        isGroupChat={board.type === 'groupChat'}
        isParticipantFound={this.isParticipantFound}
        unreadCount={board.unreadCount}
        universalSearch={this.params.universalSearch ?? false}
        searchMode={searchMode}
        searchMessageId={searchMessageId}
        messagetraceInfo={messagetraceInfo}
        multiSelectOn={multiSelectOn}
        askForPage={this.askForPage}
        markBoardAsSeen={this.attention.markBoardAsSeen}
        setActiveBoard={this.attention.recordAsActive}
        onPress={this.selectionChanged}
        setSearchMode={this.setSearchMode}
        findMessage={this.findQuoted}
        setReplyToMessage={this.setReplyToMessage}
        replyToPrivate={this.replyToPrivate}
        showEditText={this.showEditText}
        forwardMessage={this.forwardMessage}
        reactMessage={this.props.reactMessage}
        showMsgTraceInfo={this.props.showMsgTraceInfo}
        setMessageReminder={this.props.setMessageReminder}
      />
    );
  }

  private renderComposeArea() {
    const {board, boardMembers, isNewChat, multiSelectOn, selectedMessages, ...state} = this.state;
    const {contactData, topicName, searchMode} = this.props;
    const isWriting = !multiSelectOn && !searchMode;
    const selectionBar = !isWriting && selectedMessages.length > 0 && (
      <MessageSelectionHeader selectedMessages={selectedMessages} onPressAction={this.onPressAction} />
    );
    if (!board && !isNewChat) return selectionBar;
    // Out of sight it keeps what is being written or edited.
    return (
      <>
        {selectionBar}
        <View style={isWriting ? styles.composeBarParent : styles.hidden}>
          <ComposeBar
            ref={this.messageCompRef}
            closedBecause={this.whyClosed()}
            newThreadData={{isNewChat, contactData, topicName} as {isNewChat: boolean}}
            boardData={board}
            boardDataId={board?.id}
            isGroupChat={board?.type !== 'directChat'}
            contactData={boardMembers}
            typingParticipant={state.typingParticipant}
            typingAnimationStop={this.typingAnimationStop}
            textDidChange={this.textDidChange}
            onSendButtonClick={this.onSendButtonClick}
            handleEmptyContacts={this.handleEmptyContacts}
            isShowCamera
            editTitle="Edit message"
          />
        </View>
      </>
    );
  }

  render() {
    const {board, isNewChat, showAutoDrop, isShowPlaceHolder, loading, isShowLoder} = this.state;
    const {searchMode, reply, replyPrivate} = this.props;
    const target = reply || replyPrivate;
    const isEmpty = !this.messagesListViewRef?.getMessagesCount();
    return (
      <KeyboardAwareContainer style={styles.mainStyle1}>
        <SafeAreaView style={styles.mainStyle2}>
          {!searchMode && this.renderHeader()}
          <ChatOptionsSheet
            ref={this.optionsSheet}
            board={board}
            isParticipantFound={this.isParticipantFound}
            gotoMessage={this.gotoMessage}
            gotoLatestMessage={this.gotoLatestMessage}
            composeBarDiscardAlert={this.composeBarDiscardAlert}
            clearComposebar={this.clearComposebar}
            startSelection={this.startSelection}
            setLoading={this.setLoading}
          />
          {isNewChat && (
            <RecipientPicker
              visible
              contacts={this.params.contacts ?? emptyArray}
              showAutoDrop={showAutoDrop}
              viewStatus={this.hidePlaceHolder}
            />
          )}
          {(loading || isShowLoder) && (
            <View style={styles.chatLoadingStyle}>
              <Loader size="small" />
            </View>
          )}
          {isShowPlaceHolder && isEmpty && (
            <View style={{flexGrow: showAutoDrop ? 0.09 : 1, justifyContent: 'center'}}>
              <EmptyStateView name="chat" />
            </View>
          )}
          {this.renderList()}
          {target && this.isParticipantFound && (
            <ReplyPreview
              messageId={target}
              scrollTo={this.scrollTo}
              setReplyToMessage={this.setReplyToMessage}
            />
          )}
          {this.renderComposeArea()}
        </SafeAreaView>
      </KeyboardAwareContainer>
    );
  }
}

export const ChatScreen = connector(ChatView);

const styles = StyleSheet.create({
  mainStyle1: {flex: 1, backgroundColor: 'white'},
  mainStyle2: {flex: 1, flexShrink: 1, backgroundColor: 'white'},
  list: {flex: 1},
  chatLoadingStyle: {...StyleSheet.absoluteFill, zIndex: 5, justifyContent: 'center'},
  hidden: {display: 'none'},
  composeBarParent: {backgroundColor: 'white', zIndex: 2},
});
