import {useEffect, useState} from 'react';
import {StyleSheet, View} from 'react-native';
import {useDispatch, useSelector} from 'react-redux';
import {Loader} from '@/components/Loader';
import {Text} from '@/components/Text';
import {useClientIds} from '@/components/useClientIds';
import type {Boards, ComponentPayload} from '@/database';
import {BoardsDao} from '@/database/operations';
import type {BoardFile} from '@/lib/boardFiles';
import {colors} from '@/lib/colors';
import {getUserId} from '@/lib/currentUser';
import {emptyArray, nothing} from '@/lib/empty';
import {normalize} from '@/lib/normalize';
import {showToast} from '@/lib/toast';
import {messageActions} from '@/store/actions/messages';
import {postActions} from '@/store/actions/posts';
import type {RootState} from '@/store/rootReducer';
import {ShareDestinationList} from '../forward/ShareDestinationList';
import {boardFileParts, linkPreviewsOf, sharedContents, sharedParts, uploadInParallel} from './sharedParts';
import type {SharedContent} from './SharedFileClassifier';

interface Props {
  /** "file" sends the files in `shareData`. Without a type, the items shared from another app are sent. */
  type?: 'file';
  /** The files of a chat or room. */
  shareData?: readonly BoardFile[];
  /** Called with the content of the first message when the user starts a new chat. */
  onNewThreadClick: (content: readonly BoardFile[] | readonly SharedContent[]) => void;
}

const SLIDE_MS = 100;

/** The content of the share sheet: chats and rooms, each with a button that sends the shared items there. */
export function ShareTargetsView({type, shareData = emptyArray, onNewThreadClick}: Props) {
  const dispatch = useDispatch();
  const entries = useSelector(({native}: RootState) => native.shareExtensionDataIOS);
  const [threads, setThreads] = useState<readonly Boards[] | null>(null);
  const clientIdOf = useClientIds();
  const [messageSending, setMessageSending] = useState(false);

  useEffect(() => {
    const read = () => BoardsDao.getBoardsShare().then(setThreads, () => setThreads(emptyArray));
    const timer = setTimeout(read, SLIDE_MS); // waits until the sheet has opened
    return () => clearTimeout(timer);
  }, []);

  /**
   * Returns whether the message was sent, or undefined if no response arrived. Then an error has already been
   * shown.
   */
  const post = ({_id, type: boardType}: Boards, components: ComponentPayload[], linkPreviews: unknown[]) =>
    new Promise<boolean | undefined>(resolve => {
      const isRoom = boardType === 'discussion';
      const classification = isRoom ? 'POSTS' : '';
      // Leaves out the link preview. It may load between two attempts, which must use the same id.
      const clientId = clientIdOf([_id, entries.filter(entry => !('data' in entry)), shareData]);
      const body = {clientId, classification, components, linkPreviews, mentions: [], hashTag: []};
      const end = (status: string) => resolve(status === 'unanswered' ? undefined : status === 'success');
      dispatch(
        isRoom
          ? postActions.createPost(body, {rId: _id}, false, end)
          : messageActions.saveThread(body, _id, null, end),
      );
    });

  /** Returns the shared items that can be sent. Shows an error if there are none. */
  const readShared = async () => {
    const contents = await sharedContents(entries);
    if (!contents.length && entries.length) showToast('unsuported file to send');
    return contents;
  };

  const sendShared = async (board: Boards) => {
    const contents = await readShared();
    if (!contents.length) return undefined;
    setMessageSending(true);
    try {
      const userId = getUserId();
      const isWanted = () => getUserId() === userId;
      const parts = await sharedParts(contents, uploadInParallel, isWanted).catch(nothing);
      if (!isWanted()) return undefined; // the user has signed out
      return parts ? await post(board, parts, linkPreviewsOf(contents)) : false;
    } finally {
      setMessageSending(false);
    }
  };
  const send = async (board: Boards) => {
    const isSent = await (type === 'file' ? post(board, boardFileParts(shareData), []) : sendShared(board));
    if (isSent !== undefined) showToast(isSent ? 'Successfully sent' : 'Sharing failed');
    return isSent === true;
  };

  const startNewChat = async () => {
    const contents = type === 'file' ? shareData : await readShared();
    if (contents.length) onNewThreadClick(contents);
  };

  return (
    <View style={styles.fill}>
      <Text accessibilityRole="header" style={styles.title}>
        Share
      </Text>
      <ShareDestinationList threads={threads} fromShare onNewClick={startNewChat} checkBoxSelected={send} />
      {messageSending && (
        <View style={styles.cover}>
          <Loader />
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: {flex: 1, backgroundColor: 'white'},
  title: {
    paddingHorizontal: 16,
    paddingBottom: 12,
    fontSize: normalize(18),
    fontWeight: 'bold',
    color: colors.color_202124,
    borderBottomWidth: 1,
    borderBottomColor: colors.grey,
  },
  cover: {...StyleSheet.absoluteFill, zIndex: 5, backgroundColor: '#FFFFFF99'},
});
