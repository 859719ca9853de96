import {HttpError, forbidden, notFound} from '../http/errors';
import {newId, secret, shortId} from './ids';
import type {
  Access,
  Account,
  Board,
  BoardType,
  Component,
  Entry,
  Identity,
  Meeting,
  Membership,
  Message,
  Notice,
  Person,
  Post,
  StoredFile,
  Task,
  Upload,
  Workspace,
  WorkspaceStatus,
} from './types';

const HOUR = 3600_000;
const none = {enable: false, access: 0 as Access};

/** All data of the server, and the methods that change it. */
export class Organisation {
  identities = new Map<string, Identity>();
  accounts = new Map<string, Account>();
  people = new Map<string, Person>();
  workspaces = new Map<string, Workspace>();
  boards = new Map<string, Board>();
  /** The messages and posts of each board, by the board's id. Oldest first. */
  messages = new Map<string, Message[]>();
  posts = new Map<string, Post[]>();
  /**
   * The comments on each post and the replies to each comment, by the id of that post or comment. Oldest
   * first.
   */
  comments = new Map<string, Post[]>();
  entries = new Map<string, Message | Post>();
  files = new Map<string, StoredFile>();
  uploads = new Map<string, Upload>();
  meetings = new Map<string, Meeting>();
  tasks = new Map<string, Task>();
  notices: Notice[] = [];
  /** E-mails that a real server would send. Tests read them here. */
  mails: {to: string; subject: string; token: string}[] = [];
  /** Boards that were deleted or left. Their former members get this list at the next sync. */
  removed: {boardId: string; userIds: string[]; at: number}[] = [];

  private tokens = new Map<string, {userId: string; expires: number}>();
  /** The e-mail address of each sign-in session. A session exists before the user has chosen an account. */
  private sessions = new Map<string, string>();
  private boardsByClientId = new Map<string, string>();
  private entriesByClientId = new Map<string, string>();
  private lastTime = 0;

  /**
   * Returns the current time, but never the same value twice. Otherwise a sync or page that starts after a
   * given time could skip a change.
   */
  now(): number {
    this.lastTime = Math.max(Date.now(), this.lastTime + 1);
    return this.lastTime;
  }

  // Signing in

  issueToken(userId: string, lifetime = 12 * HOUR) {
    const accessToken = secret();
    const expires = Date.now() + lifetime;
    this.tokens.set(accessToken, {userId, expires});
    return {accessToken, expires};
  }
  personByToken(token: string): Person | undefined {
    const found = this.tokens.get(token);
    return found && found.expires > Date.now() ? this.people.get(found.userId) : undefined;
  }
  expireTokens(userId?: string) {
    for (const [token, owner] of this.tokens)
      if (!userId || owner.userId === userId) this.tokens.delete(token);
  }
  openSession(emailId: string): string {
    const session = secret();
    this.sessions.set(session, emailId);
    return session;
  }
  identityOfSession(session: string): Identity | undefined {
    return this.identities.get(this.sessions.get(session) ?? '');
  }
  peopleOf(emailId: string): Person[] {
    const address = emailId.toLowerCase();
    return [...this.people.values()].filter(person => person.emailId.toLowerCase() === address);
  }

  // Finding people, boards, workspaces, messages and posts

  person(id: string): Person {
    const person = this.people.get(id);
    if (!person) throw notFound('This person');
    return person;
  }
  colleagues(me: Person): Person[] {
    return [...this.people.values()].filter(person => person.accountId === me.accountId);
  }
  colleague(me: Person, id: unknown): Person {
    const person = this.people.get(String(id));
    if (!person || person.accountId !== me.accountId) throw notFound('This person');
    return person;
  }

  /**
   * Returns a board that the user may read, as a member or because the room is shared with more people.
   * Otherwise throws.
   */
  board(me: Person, id: string): Board {
    const board = this.boards.get(id);
    if (!board || board.accountId !== me.accountId) throw notFound('This conversation');
    if (this.accessTo(board, me.id) < 20) throw forbidden();
    return board;
  }
  memberBoard(me: Person, id: string): Board {
    const board = this.board(me, id);
    if (!board.members.has(me.id)) throw forbidden('You are no longer a member of this conversation.');
    return board;
  }
  /** Returns a board whose name, picture and settings the user may change. Otherwise throws. */
  editableBoard(me: Person, id: string): Board {
    const board = this.memberBoard(me, id);
    if (isRoomLike(board) && this.accessTo(board, me.id) < 30) {
      throw forbidden('You need edit rights to change this room.');
    }
    return board;
  }
  accessTo(board: Board, userId: string): Access {
    const own = board.members.get(userId)?.access;
    if (own !== undefined) return own;
    if (!isRoomLike(board)) return 0;
    const inWorkspace = isWorkspaceMember(this.workspaces.get(board.wsId), userId);
    if (inWorkspace && board.allPWSMembers.enable) return board.allPWSMembers.access;
    const parent = this.boards.get(board.linkedTo?.boardId ?? '');
    return board.allPBMembers.enable && parent?.members.has(userId) ? board.allPBMembers.access : 0;
  }

  workspace(me: Person, id: string): Workspace {
    const workspace = this.workspaces.get(id);
    if (!workspace || workspace.accountId !== me.accountId) throw notFound('This workspace');
    if (workspace.type === 'private' && !workspace.members.has(me.id)) throw forbidden();
    return workspace;
  }
  managedWorkspace(me: Person, id: string): Workspace {
    const workspace = this.workspace(me, id);
    if (!['wsowner', 'wsadmin'].includes(workspace.members.get(me.id) ?? '')) {
      throw forbidden('Only owners and admins can change this workspace.');
    }
    return workspace;
  }

  message(me: Person, id: string): Message {
    const entry = this.entries.get(id);
    if (!entry || !('hiddenFrom' in entry) || entry.hiddenFrom.has(me.id)) throw notFound('This message');
    this.memberBoard(me, entry.boardId);
    return entry;
  }
  post(me: Person, id: string): Post {
    const entry = this.entries.get(id);
    if (!entry || !('postType' in entry)) throw notFound('This post');
    this.board(me, entry.boardId);
    return entry;
  }
  messagesFor(board: Board, userId: string): Message[] {
    const clearedAt = board.members.get(userId)?.clearedAt ?? 0;
    const all = this.messages.get(board.id) ?? [];
    if (!clearedAt && !all.some(message => message.hiddenFrom.size)) return all;
    return all.filter(message => message.createdOn > clearedAt && !message.hiddenFrom.has(userId));
  }

  // Adding and changing data

  addBoard(about: Partial<Board> & {accountId: string; type: BoardType; ownerId: string}): Board {
    const createdOn = about.createdOn ?? this.now();
    const id = about.id ?? newId();
    const board: Board = {
      name: '',
      desc: '',
      logo: null,
      wsId: about.accountId,
      members: new Map(),
      createdOn,
      changedAt: createdOn,
      membersChangedAt: createdOn,
      sortTime: createdOn,
      isAllMembers: false,
      allPWSMembers: none,
      allPBMembers: none,
      isEmailEnabled: false,
      emailId: '',
      friendlyAliasEmailId: '',
      linkScope: 'private',
      tables: [],
      pages: [],
      ...about,
      id,
    };
    this.boards.set(id, board);
    if (board.clientId) this.boardsByClientId.set(`${board.ownerId} ${board.clientId}`, id);
    return board;
  }
  boardByClientId(userId: string, clientId: unknown): Board | undefined {
    return this.boards.get(this.boardsByClientId.get(`${userId} ${clientId}`) ?? '');
  }
  join(board: Board, userId: string, access: Access = 25, at = this.now()): Membership {
    const membership: Membership = board.members.get(userId) ?? {
      access,
      star: false,
      muteTill: 0,
      unread: 0,
      lastReadId: '',
      clearedAt: 0,
      joinedAt: at,
    };
    Object.assign(membership, {access, isThroughWorkspace: false});
    board.members.set(userId, membership);
    board.membersChangedAt = at;
    return membership;
  }
  /**
   * Adds workspace members to a board that is open to the whole workspace. Returns whether anybody was added.
   */
  addWorkspaceMembers(board: Board, userIds?: Iterable<string>): boolean {
    const workspace = this.workspaces.get(board.wsId);
    if (!workspace || !isOpenToWorkspace(board)) return false;
    const newcomers = [...(userIds ?? workspace.members.keys())].filter(
      id => isWorkspaceMember(workspace, id) && !board.members.has(id),
    );
    for (const id of newcomers) this.join(board, id, board.allPWSMembers.access).isThroughWorkspace = true;
    return newcomers.length > 0;
  }
  touch(board: Board) {
    board.changedAt = this.now();
  }
  removeBoard(board: Board) {
    this.boards.delete(board.id);
    this.removed.push({boardId: board.id, userIds: [...board.members.keys()], at: this.now()});
    for (const list of [this.messages, this.posts]) {
      for (const entry of list.get(board.id) ?? []) this.entries.delete(entry.id);
      list.delete(board.id);
    }
  }

  entryByClientId(userId: string, clientId: unknown): Message | Post | undefined {
    return this.entries.get(this.entriesByClientId.get(`${userId} ${clientId}`) ?? '');
  }
  private remember(entry: Message | Post) {
    this.entries.set(entry.id, entry);
    this.noteFiles(entry);
    if (entry.clientId) this.entriesByClientId.set(`${entry.fromId} ${entry.clientId}`, entry.id);
  }
  noteFiles({boardId, components}: Entry) {
    for (const {componentFileId} of components) this.files.get(componentFileId ?? '')?.boardIds.add(boardId);
  }
  private newEntry(id: string, about: NewEntry): Entry {
    return {
      linkPreviews: [],
      mentions: [],
      everyoneMentioned: false,
      isEdited: false,
      forward: false,
      reactions: {},
      reminders: [],
      readAt: {},
      createdOn: this.now(),
      ...about,
      id,
      components: about.components.map(part => ({...part, componentId: part.componentId || shortId()})),
    };
  }
  newMessage(about: NewEntry & Partial<Message>): Message {
    return {
      state: 'default',
      deepRecalled: false,
      hiddenFrom: new Set(),
      ...about,
      ...this.newEntry(about.id ?? `m${newId()}`, about),
    };
  }
  /** Stores a message and adds it to the unread count of the other members. */
  addMessage(board: Board, about: NewEntry & Partial<Message>): Message {
    const message = this.newMessage(about);
    append(this.messages, board.id, message);
    this.remember(message);
    this.noteActivity(board, message);
    return message;
  }
  addPost(board: Board, about: NewEntry & Partial<Post>): Post {
    const comment = about.postType === 'comment';
    const post: Post = {
      postType: 'default',
      parentId: '',
      ...about,
      ...this.newEntry(about.id ?? `${comment ? 'c' : 'p'}${newId()}`, about),
    };
    if (comment) append(this.comments, post.parentId, post);
    else append(this.posts, board.id, post);
    this.remember(post);
    if (comment) board.changedAt = Math.max(board.changedAt, post.createdOn);
    else this.noteActivity(board, post);
    return post;
  }
  private noteActivity(board: Board, entry: Entry) {
    board.sortTime = Math.max(board.sortTime, entry.createdOn);
    board.changedAt = Math.max(board.changedAt, entry.createdOn);
    const isEvent = entry.components[0]?.componentType === 'timeline';
    for (const [userId, membership] of board.members) {
      if (userId === entry.fromId) {
        membership.lastReadId = entry.id;
      } else if (!isEvent) {
        membership.unread++;
        membership.firstUnreadAt ??= entry.createdOn;
      }
    }
  }
  removePost(post: Post) {
    const [lists, key] =
      post.postType === 'comment' ? [this.comments, post.parentId] : [this.posts, post.boardId];
    lists.set(
      key,
      (lists.get(key) ?? []).filter(other => other !== post),
    );
    this.entries.delete(post.id);
  }

  /**
   * Marks the message or post with the id `upTo` as read, and all before it. If there is none with this id,
   * marks all as read.
   */
  markRead(board: Board, userId: string, upTo?: string) {
    const membership = board.members.get(userId);
    if (!membership) return;
    const list: Entry[] = this.messages.get(board.id) ?? this.posts.get(board.id) ?? [];
    const named = upTo ? list.findLastIndex(entry => entry.id === upTo) : -1;
    const last = named < 0 ? list.length - 1 : named;
    const now = this.now();
    for (let at = last; at >= 0 && !list[at].readAt[userId] && last - at < 1000; at--) {
      if (list[at].fromId !== userId) list[at].readAt[userId] = now;
    }
    const unread = list.slice(last + 1).filter(entry => entry.fromId !== userId);
    // A request about an older message can arrive late. It must not increase the unread count again.
    membership.unread = Math.min(membership.unread, unread.length);
    membership.firstUnreadAt = membership.unread ? unread[0]?.createdOn : undefined;
    membership.lastReadId = list[last]?.id ?? '';
    this.touch(board);
  }
  markUnread(board: Board, userId: string, from?: string) {
    const membership = board.members.get(userId);
    if (!membership) return;
    const list: Entry[] = this.messages.get(board.id) ?? this.posts.get(board.id) ?? [];
    const at = from ? list.findLastIndex(entry => entry.id === from) : -1;
    membership.unread = Math.max(
      1,
      at < 0 ? 1 : list.slice(at).filter(entry => entry.fromId !== userId).length,
    );
    membership.firstUnreadAt = list[at]?.createdOn;
    this.touch(board);
  }

  addWorkspace(about: Partial<Workspace> & {accountId: string; name: string; ownerId: string}): Workspace {
    const createdOn = about.createdOn ?? this.now();
    const everyone = {all: true, roles: [], members: []};
    const workspace: Workspace = {
      description: '',
      type: 'open',
      isAccount: false,
      color: '#654BAF',
      logo: null,
      requesttojoin: true,
      members: new Map<string, WorkspaceStatus>([[about.ownerId, 'wsowner']]),
      starredBy: new Set(),
      futureAdmins: new Set(),
      settings: {whoCanInviteUsers: everyone, whoCanCreateBoard: everyone, whoCanAcceptRequests: everyone},
      createdOn,
      changedAt: createdOn,
      membersChangedAt: createdOn,
      ...about,
      id: about.id ?? newId(),
    };
    this.workspaces.set(workspace.id, workspace);
    return workspace;
  }

  addPerson(about: Partial<Person> & {accountId: string; fN: string; emailId: string}): Person {
    const id = about.id ?? `u-${newId()}`;
    const person: Person = {
      orgId: `o-${about.accountId}`,
      lN: '',
      phoneNo: '',
      color: '#7B61FF',
      icon: 'no-avatar',
      look: 0,
      dept: '',
      jTitle: '',
      designation: about.jTitle ?? '',
      empId: '',
      manager: '',
      // The time zone of this computer. With another one the app would ask the user whether to change it.
      workTimeZone: Intl.DateTimeFormat().resolvedOptions().timeZone,
      weatherUnit: 0,
      dndTill: 0,
      isOnboarded: true,
      onboarding: {},
      speakerIcon: true,
      workHours: [0, 1, 2, 3, 4, 5, 6].map(day => ({
        a: day > 0 && day < 6,
        ua: false,
        s: 540,
        e: 1080,
        start: '09:00',
        end: '18:00',
      })),
      isDefaultAccount: false,
      ...about,
      id,
    };
    this.people.set(id, person);
    return person;
  }

  addFile(
    about: Pick<StoredFile, 'ownerId' | 'name' | 'type' | 'read' | 'size'> & Partial<StoredFile>,
  ): StoredFile {
    const file: StoredFile = {
      createdOn: Date.now(),
      key: secret(),
      boardIds: new Set(),
      ...about,
      id: about.id ?? newId(),
    };
    this.files.set(file.id, file);
    return file;
  }

  addNotice(about: Partial<Notice> & {userId: string; text: string}): Notice {
    const notice: Notice = {
      from: '',
      entity: '',
      priority: false,
      cd: {},
      cOn: this.now(),
      isRead: false,
      ...about,
      id: about.id ?? newId(),
    };
    this.notices.push(notice);
    return notice;
  }
  bellOf(userId: string): number {
    return this.notices.filter(notice => notice.userId === userId && notice.priority && !notice.viewedAt)
      .length;
  }
}

export type NewEntry = Partial<Entry> & {boardId: string; fromId: string; components: Component[]};

export const isChat = ({type}: Pick<Board, 'type'>) => type === 'directChat' || type === 'groupChat';
const isRoomLike = (board: Board) => !isChat(board);
/** Whether everyone in the board's workspace is added to the board. */
export const isOpenToWorkspace = (board: Board) =>
  isRoomLike(board) && board.allPWSMembers.enable && board.allPWSMembers.access >= 20;

export function isWorkspaceMember(workspace: Workspace | undefined, userId: string): boolean {
  const status = workspace?.members.get(userId);
  return status !== undefined && status !== 'invited' && status !== 'requested';
}

/** Inserts the entry by its time. Starts at the end, because nearly every entry is the newest. */
function append<T extends Entry>(lists: Map<string, T[]>, key: string, entry: T) {
  const list = lists.get(key) ?? [];
  if (!lists.has(key)) lists.set(key, list);
  let at = list.length;
  while (at > 0 && list[at - 1].createdOn > entry.createdOn) at--;
  list.splice(at, 0, entry);
}

export function required(value: unknown, name: string): string {
  if (typeof value !== 'string' || !value.trim())
    throw new HttpError(400, `${name} is required.`, 'MISSING_FIELD');
  return value;
}
