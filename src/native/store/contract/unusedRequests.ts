import {HttpMethod, type ApiCall} from '../api';

/**
 * What the servers offer and no screen asks for: nothing here runs. Whoever needs one of these moves it to its feature's
 * task in `sagas/`. How the app itself sends, answers, edits and recalls stands in `outbox/`.
 */

const {GET, POST, PUT, DELETE} = HttpMethod;
const USER = '/api/1.1/zv/users/:userId';
const BOARDS = '/api/1.1/zv/boards';
const WORKSPACES = '/api/1.1/zv/ws';

type Table = {boardId: string; tableId: string};
type Comment = {boardId: string; postId: string; commentId: string};
type Requests = Record<string, (...args: any[]) => ApiCall>;

const boardOf = (wsId: string, boardId: string) => `${WORKSPACES}/${wsId}/boards/${boardId}`;
const tableOf = ({boardId, tableId}: Table) => `${BOARDS}/${boardId}/tables/${tableId}`;
const commentOf = ({boardId, postId, commentId}: Comment) =>
  `${BOARDS}/${boardId}/posts/${postId}/comments/${commentId}`;

export const boardsOfWorkspaces = {
  topics: (wsId: string) => ({url: `${WORKSPACES}/${wsId}/topics`, method: GET}),
  read: (wsId: string, boardId: string) => ({url: boardOf(wsId, boardId), method: GET}),
  add: (wsId: string, boards: unknown[]) => ({
    url: `${WORKSPACES}/${wsId}/boards`,
    method: POST,
    data: {boards},
  }),
  edit: (wsId: string, boardId: string, data: unknown) => ({url: boardOf(wsId, boardId), method: PUT, data}),
  delete: (wsId: string, boardId: string) => ({url: boardOf(wsId, boardId), method: DELETE}),
  isNameFree: (wsId: string, name: string) => ({
    url: `${WORKSPACES}/${wsId}/boards/check?name=${encodeURIComponent(name)}`,
    method: GET,
  }),
  setLinkScope: (boardId: string, scope: string) => ({
    url: `${BOARDS}/${boardId}/link`,
    method: PUT,
    data: {scope},
  }),
  /** Of many, by their ids. */
  resolve: (data: unknown) => ({url: `${BOARDS}/resolve`, method: POST, data}),
} satisfies Requests;

export const tables = {
  header: (table: Table) => ({url: tableOf(table), method: GET}),
  row: (table: Table, rowId: string) => ({url: `${tableOf(table)}/rows/${rowId}`, method: GET}),
} satisfies Requests;

export const workspaces = {
  sort: (ids: string[]) => ({url: `${USER}/ws`, method: PUT, data: {workspaces: ids}}),
  sortStarred: (ids: string[]) => ({url: `${USER}/ws/sortstarredws`, method: POST, data: {sortedWS: ids}}),
  withRooms: () => ({url: `${USER}/ws?hasboard=discussion`, method: GET}),
} satisfies Requests;

export const comments = {
  replies: (comment: Comment, offset: number, limit: number) => ({
    url: `${commentOf(comment)}/replies?offset=${offset}&limit=${limit}`,
    method: GET,
  }),
} satisfies Requests;

export const reminders = {
  /** All of a person's, or those on one post. */
  list: (userId: string, postId?: string) => ({
    url: `/api/1.1/zv/users/${userId}/notifications/remind${postId ? `/${postId}` : ''}`,
    method: GET,
  }),
} satisfies Requests;

export const articles = {
  read: (kId: string) => ({url: `${USER}/knowledge/${kId}`, method: GET}),
  add: (data: unknown) => ({url: `${USER}/knowledge`, method: POST, data}),
  edit: (kId: string, data: unknown) => ({
    url: `${USER}/knowledge/${kId}/edit?autoSave=true`,
    method: POST,
    data,
  }),
} satisfies Requests;

export const chats = {
  starred: (offset: number, limit: number) => ({
    url: `${BOARDS}?type=chat&star=true&offset=${offset}&limit=${limit}`,
    method: GET,
  }),
  /** The server keeps a copy of a linked picture, for the icon of a room. */
  keepPicture: (data: unknown) => ({url: `${USER}/link/upload`, method: POST, data}),
} satisfies Requests;

export const people = {
  favourites: () => ({url: `${USER}/contacts/favourites?rnd=kd0oap`, method: GET}),
  resolve: (data: unknown) => ({url: '/api/_resolve/user', method: POST, data}),
  /** Whether an address belongs to an account. */
  status: (emailId: string) => ({
    url: `/api/1.1/check_id_status?emailId=${encodeURIComponent(emailId)}`,
    method: GET,
  }),
  verify: (data: unknown) => ({url: '/api/zv/open/account/verify', method: PUT, data}),
} satisfies Requests;
