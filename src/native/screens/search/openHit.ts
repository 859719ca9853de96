import {
  openBoard,
  openBoardById,
  openWorkspace,
  tellNotOpened,
  type OpenableBoard,
} from '@/components/board/openBoard';
import {fetchBoard, fetchPost} from '@/components/notifications/targets';
import {BoardsDao, PostsDao} from '@/database/operations';
import {navigate} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';
import type {FoundBoard, SearchHit, TableRow} from '@/store/assistant/searchTypes';

const findBoard = async (boardId: string) =>
  (await BoardsDao.getSingleBoard(boardId)) ?? (await fetchBoard(boardId));
const findPost = async (boardId: string, postId: string) =>
  (await PostsDao.getSinglePost(postId)) ?? (await fetchPost(boardId, postId));

/** Returns the kind of a result. An e-mail is a post of a room, so its kind is "post". */
const kindOf = ({type, subType}: SearchHit) => (subType && subType !== 'email' ? subType : type);

/** Opens a chat, scrolls to the message that was found, and highlights it. */
export function openChatAt(board: OpenableBoard, hit: SearchHit) {
  const {messageId} = hit;
  openBoard(board, {...(messageId && {messageId}), universalSearch: true});
}

/** Opens a chat, room, post or comment. Shows an error if it can't be loaded. */
export async function openConversation(hit: SearchHit): Promise<void> {
  const kind = kindOf(hit) ?? '';
  const boardId = hit.boardId || hit.id;
  if (!boardId) return;
  switch (kind) {
    case 'message':
    case 'groupChat':
    case 'directChat': {
      const chat = await findBoard(boardId);
      if (chat) openChatAt(chat, hit);
      else tellNotOpened();
      return;
    }
    case 'post':
    case 'comment': {
      const postId = kind === 'post' ? hit.id : hit.parentId;
      const room = postId && (await findBoard(boardId));
      const post = room && (await findPost(boardId, postId));
      if (!post) return tellNotOpened();
      if (kind === 'comment') {
        navigate(ROUTE_NAMES.COMMENT_SECTION, {post, boardId});
        return;
      }
      openBoard(room, {postId, universalSearch: true});
      return;
    }
    default:
      await openBoardById(boardId, undefined, tellNotOpened);
  }
}

const WEB_TYPES = ['document', 'table', 'page'];

/** Opens a workspace, a board, a document or a table. A table opens at the given row. */
export async function openPlace(target?: SearchHit | FoundBoard, boardId?: string, row?: TableRow) {
  if (!target) {
    if (boardId) await openBoardById(boardId, undefined, tellNotOpened);
    else tellNotOpened();
    return;
  }
  const {
    type = '',
    subType = '',
    id,
    wsId,
    nsId,
    contentId,
    bId,
    rows,
    name,
    title,
    payload,
  } = target as SearchHit;
  if (type === 'workspace') {
    const workspaceId = id || contentId;
    if (workspaceId) await openWorkspace(workspaceId);
  } else if (type === 'tableRows') {
    const board = {wsId, _id: bId, id: bId ?? '', rows: row ? [row] : rows, name, type, payload};
    openBoard(board, row?.id ? {row: {tableId: id, rowId: row.id}} : {});
  } else if (type === 'board' && WEB_TYPES.includes(subType)) {
    openBoard({
      ...{wsId: nsId, _id: id, rows, name: name || title},
      id: id ?? '',
      type: subType,
      payload,
    } as OpenableBoard);
  } else if (WEB_TYPES.includes(type)) {
    openBoard({...{wsId, _id: id, rows, name}, id: id ?? '', type, payload} as OpenableBoard);
  } else if (id) {
    await openBoardById(id, undefined, tellNotOpened);
  }
}
