import {useImperativeHandle, useRef, type Ref} from 'react';
import type {Boards} from '@/database';
import {t} from '@/i18n';
import {discussionsACL} from '@/lib/accessRules';
import {decode} from '@/lib/htmlEntities';
import {showToast} from '@/lib/toast';
import {copyText} from '@/platform/clipboard';
import {discussionActions} from '@/store/actions/rooms';
import {dispatch} from '@/store/storeRef';
import {ActionOptionItem} from '../ActionOptionItem';
import {BottomUpModal} from '../BottomUpModal';
import {isMuted, muteRequest} from './muteOptions';
import {MuteSheet} from './MuteSheet';
import {useObserved} from '../useObserved';
import {lastPostId} from '../board/lastItem';

export interface BoardOptionsRef {
  renderModal: () => void;
}

interface Props {
  ref?: Ref<BoardOptionsRef>;
  board: Boards;
  /** `threadId` is the server's id of the room. */
  navigateToFiles: (threadId: string, board: Boards, titleName: string) => void;
  navigateToManageRoom: (board: Boards) => void;
}

async function copy(text: string | null | undefined, isCopied: string, isMissing: string) {
  if (!text) showToast(t(isMissing));
  else if (await copyText(text)) showToast(t(isCopied));
}

/** Marks a room as read if it has unread posts, and otherwise as unread. */
async function toggleRead(board: Boards) {
  const postId = await lastPostId(board);
  if (!postId) return;
  const params = {rId: board._id};
  const {markAsRead, markAsUnread} = discussionActions;
  if (board.unreadCount > 0) dispatch(markAsRead(params, {markReadPostId: postId}));
  else dispatch(markAsUnread(params, {markUnreadPostId: postId}));
}

/** The options of a discussion room. */
export function BoardOptionsSheet({ref, board, navigateToFiles, navigateToManageRoom}: Props) {
  const sheet = useRef<BottomUpModal>(null);
  const muteSheet = useRef<MuteSheet>(null);
  /**
   * Opens the next sheet. Called when the options have closed, because some phones can't show two sheets at
   * once.
   */
  const next = useRef<() => void>(undefined);
  // Renders again when the record changes. It stays the same object, so React wouldn't notice.
  useObserved(() => board.observe(), [board]);
  useImperativeHandle(ref, () => ({renderModal: () => sheet.current?.open()}), []);

  const {_id, wsId, star, unreadCount} = board;
  const name = decode(board.name ?? '');
  const muteOn = isMuted(board);
  const canCopyAddress = board.isEmailEnabled && discussionsACL(board).canCopyPostViaEmail;

  const mute = (minutes?: number) =>
    dispatch(discussionActions.muteUnmute({boardId: _id, wsId}, muteRequest(minutes)));
  const askForHowLong = () => {
    next.current = () => muteSheet.current?.open(mute, t('Mute {{context}} for...', {context: name}));
  };
  const options = [
    {
      title: star ? 'Unstar' : 'Star',
      icon: 'DR_Starred',
      act: () => dispatch(discussionActions.markBoardAsStar({wsId, rId: _id}, {markAsStar: !star})),
    },
    {
      title: muteOn ? 'Unmute' : 'Mute',
      icon: muteOn ? 'Mute' : 'Un_Mute',
      act: muteOn ? () => mute() : askForHowLong,
    },
    {
      title: unreadCount > 0 ? 'Mark As Read' : 'Mark As Unread',
      icon: 'Mark_As_Read',
      act: () => void toggleRead(board),
    },
    {title: t('View Files'), icon: 'View_Files', act: () => navigateToFiles(_id, board, name)},
    canCopyAddress && {
      title: 'Copy Email Address',
      icon: 'SendIcon',
      act: () =>
        void copy(board.friendlyAliasEmailId || board.emailId, 'Copied', 'This room has no email address'),
    },
    {
      title: t('Get Link'),
      icon: 'External_Link',
      act: () => void copy(board.link?.shareUrl, 'Board link copied!', 'No Board link !'),
    },
    {title: t('Manage'), icon: 'Admin', act: () => navigateToManageRoom(board)},
  ];

  return (
    <>
      <BottomUpModal
        ref={sheet}
        onHidden={() => {
          next.current?.();
          next.current = undefined;
        }}
      >
        {options.map(
          option =>
            option && (
              <ActionOptionItem
                key={option.icon}
                title={option.title}
                iconName={option.icon}
                optionSelected={() => {
                  option.act();
                  sheet.current?.close();
                }}
              />
            ),
        )}
      </BottomUpModal>
      <MuteSheet ref={muteSheet} />
    </>
  );
}
