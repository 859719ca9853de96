import {openBoard, openWorkspace, tellNotOpened, type OpenableBoard} from '@/components/board/openBoard';
import {fetchBoard, fetchPost} from '@/components/notifications/targets';
import {BoardsDao, PostsDao} from '@/database/operations';
import {navigate, noteTap} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';
import type {FoundBoard, SearchHit, TableRow} from '@/store/assistant/searchTypes';
import {unmarked} from './markedRuns';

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

/** Opens the board with this server id. Shows an error if it can't be loaded or has no screen. */
async function openById(boardId: string, mayOpen: () => boolean) {
  const board = await findBoard(boardId);
  if (mayOpen() && !(board && openBoard(board))) tellNotOpened();
}

/** Opens a chat, room, post or comment. Shows an error if it can't be loaded. */
export async function openConversation(hit: SearchHit): Promise<void> {
  const kind = kindOf(hit) ?? '';
  const boardId = hit.boardId || hit.id;
  if (!boardId) return;
  const mayOpen = noteTap();
  switch (kind) {
    case 'message':
    case 'groupChat':
    case 'directChat': {
      const chat = await findBoard(boardId);
      if (!mayOpen()) return;
      if (chat) openChatAt(chat, hit);
      else tellNotOpened();
      return;
    }
    case 'post':
    case 'comment': {
      const postId = kind === 'post' ? hit.id : hit.parentId;
      const room = postId && (await findBoard(boardId));
      const post = room && (await findPost(boardId, postId));
      if (!mayOpen()) return;
      if (!post) return tellNotOpened();
      if (kind === 'comment') {
        navigate(ROUTE_NAMES.COMMENT_SECTION, {post, boardId});
        return;
      }
      openBoard(room, {postId, universalSearch: true});
      return;
    }
    default:
      await openById(boardId, mayOpen);
  }
}

const WEB_TYPES = ['document', 'table', 'page'];

/** Opens a workspace, a board, a document or a table. A table opens at the given row. */
export async function openPlace(target?: SearchHit | FoundBoard, boardId?: string, row?: TableRow) {
  const mayOpen = noteTap();
  if (!target) {
    if (boardId) await openById(boardId, mayOpen);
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
      ...{wsId: nsId, _id: id, rows, name: name || unmarked(title)},
      id: id ?? '',
      type: subType,
      payload,
    } as OpenableBoard);
  } else if (WEB_TYPES.includes(type)) {
    openBoard({...{wsId, _id: id, rows, name}, id: id ?? '', type, payload} as OpenableBoard);
  } else if (id) {
    await openById(id, mayOpen);
  }
}
