import {localUrl} from './ids';
import {isChat, isWorkspaceMember, type Organisation} from './organisation';
import {
  reactions,
  type Board,
  type Entry,
  type Meeting,
  type Message,
  type Notice,
  type Person,
  type Post,
  type Task,
  type Workspace,
} from './types';

/** Converts stored data into the JSON that the app reads. It can differ for each user. */
export class Views {
  constructor(private organisation: Organisation) {}

  person = (id: string) => {
    const person = this.organisation.people.get(id);
    if (!person) return {id, fN: 'Former', lN: 'colleague', emailId: '', color: '#8A94A6', icon: 'no-avatar'};
    const {accountId, orgId, fN, lN, emailId, phoneNo, color, icon} = person;
    return {id, accountId, orgId, fN, lN, emailId, phoneNo, color, icon};
  };
  /** An entry in a list of people. It contains the id twice, because some parts of the app read `_id`. */
  contact = (person: Person) => ({
    ...this.person(person.id),
    _id: person.id,
    jTitle: person.jTitle,
    source: 'contact',
  });

  emotion(entry: Entry) {
    const all: Record<string, unknown> = {};
    for (const kind of reactions) {
      const list = entry.reactions[kind] ?? [];
      all[kind] = list;
      all[`${kind}Count`] = list.length;
    }
    return all;
  }

  private entry(entry: Entry, viewerId: string) {
    const {clientId, boardId, components, linkPreviews, mentions, everyoneMentioned, isEdited} = entry;
    const from = this.person(entry.fromId);
    return {
      ...(clientId && {clientId}),
      boardId,
      from,
      author: from,
      components,
      linkPreviews,
      mentions,
      everyoneMentioned,
      isEdited,
      remind: entry.reminders.filter(({userId}) => userId === viewerId),
      deliveredOn: entry.createdOn,
      sortTime: entry.createdOn,
      encrypted: false,
      ...this.emotion(entry),
    };
  }

  message = (message: Message, viewerId: string) => {
    const board = this.organisation.boards.get(message.boardId);
    const others = [...(board?.members.keys() ?? [])].filter(id => id !== message.fromId);
    const count: Record<string, number> = {total: message.components.length};
    for (const {componentType} of message.components) count[componentType] = (count[componentType] ?? 0) + 1;
    const isSender = message.fromId === viewerId;
    return {
      ...this.entry(message, viewerId),
      messageId: message.id,
      to: others.slice(0, 20).map(this.person),
      sentOn: message.createdOn,
      isSender,
      groupMessage: board?.type === 'groupChat',
      forward: message.forward,
      state: message.state,
      deepRecalled: message.deepRecalled,
      replyTo: message.replyTo,
      unread: !isSender && !message.readAt[viewerId],
      allRead: others.length > 0 && others.every(id => message.readAt[id]),
      views: Object.keys(message.readAt).length,
      componentsCount: count,
    };
  };

  post = (post: Post, viewerId: string) => {
    const comments = this.organisation.comments.get(post.id) ?? [];
    const commenters = [...new Set(comments.map(comment => comment.fromId).reverse())];
    const board = this.organisation.boards.get(post.boardId);
    return {
      ...this.entry(post, viewerId),
      postId: post.id,
      postType: post.forward ? 'forwarded' : post.postType,
      ...(post.parentId && {parentId: post.parentId}),
      wsId: board?.wsId,
      orgId: this.organisation.people.get(post.fromId)?.orgId,
      classification: 'POSTS',
      createdOn: post.createdOn,
      lastModified: post.createdOn,
      rcm: commenters.slice(0, 4).map(this.person),
      commentCount: comments.length,
      commentorCount: commenters.length,
      readCount: Object.keys(post.readAt).length,
      read: post.fromId === viewerId || Boolean(post.readAt[viewerId]),
      isPostedAsTeam: false,
      isFollowing: post.fromId === viewerId,
      state: 1,
      ...(board?.type === 'document' && {
        status: post.status ?? 'open',
        assignee: post.assignee,
        templateData: {hTxt: post.quotedText ?? ''},
      }),
    };
  };

  board = (board: Board, viewerId: string) => {
    const {organisation} = this;
    const own = board.members.get(viewerId);
    const people = [...board.members].slice(0, 100).map(([id, {access}]) => ({...this.person(id), access}));
    const messages = isChat(board) ? organisation.messagesFor(board, viewerId) : [];
    const lastMessage = messages[messages.length - 1];
    const lastPost = organisation.posts.get(board.id)?.at(-1);
    const workspace = organisation.workspaces.get(board.wsId);
    return {
      id: board.id,
      ...(board.clientId && {clientId: board.clientId}),
      type: board.type,
      name: board.name,
      desc: board.desc,
      logo: board.logo,
      wsId: board.wsId,
      namespaceId: board.wsId,
      accountId: board.accountId,
      orgId: `o-${board.accountId}`,
      isActive: true,
      isMember: Boolean(own),
      isTopicMember: Boolean(own),
      isNew: false,
      isObc: Boolean(board.isObc || board.linkedTo),
      isAllMembers: board.isAllMembers,
      allPWSMembers: board.allPWSMembers,
      allPBMembers: board.allPBMembers,
      access: organisation.accessTo(board, viewerId),
      star: own?.star ?? false,
      notifications: {mute: {till: own?.muteTill ?? 0}},
      unreadCount: own?.unread ?? 0,
      lastReadId: own?.lastReadId ?? '',
      firstUnreadTimestamp: own?.firstUnreadAt ?? null,
      hasDraftPost: false,
      membersCount: board.members.size,
      memberLastModified: board.membersChangedAt,
      laMod: board.changedAt,
      lastModified: board.changedAt,
      sortTime: board.sortTime,
      createdOn: board.createdOn,
      isEmailEnabled: board.isEmailEnabled,
      emailId: board.emailId,
      friendlyAliasEmailId: board.friendlyAliasEmailId,
      link: {
        id: board.id,
        scope: board.linkScope,
        access: 20,
        shareUrl: localUrl(`boards/${board.id}`),
      },
      payload: board.payload ?? null,
      poc: workspace && {
        resourceType: 'ws',
        resourceId: workspace.id,
        wsId: workspace.id,
        wsName: workspace.name,
        ...board.linkedTo,
      },
      owner: this.person(board.ownerId),
      creator: this.person(board.ownerId),
      lastModifiedBy: this.person(board.ownerId),
      members: people,
      recentMembers: people.filter(person => person.id !== viewerId).slice(0, 5),
      lastActivity: lastMessage
        ? this.message(lastMessage, viewerId)
        : lastPost
          ? this.post(lastPost, viewerId)
          : null,
    };
  };

  workspace = (workspace: Workspace, viewerId: string) => {
    const members = [...workspace.members.keys()].filter(id => isWorkspaceMember(workspace, id));
    return {
      id: workspace.id,
      name: workspace.name,
      namelower: workspace.name.toLowerCase(),
      desc: workspace.description,
      description: workspace.description,
      type: workspace.type,
      ...(workspace.isAccount && {category: 'account'}),
      status: 'active',
      color: workspace.color,
      logo: workspace.logo,
      orgId: `o-${workspace.accountId}`,
      requesttojoin: workspace.requesttojoin,
      settings: workspace.settings,
      userStatus: workspace.members.get(viewerId) ?? 'nonMember',
      isMember: isWorkspaceMember(workspace, viewerId),
      isWSStarred: workspace.starredBy.has(viewerId),
      hidden: false,
      moreAvailable: false,
      membersCount: members.length,
      createDate: workspace.createdOn,
      modifiedDate: workspace.changedAt,
      lMod: workspace.changedAt,
      sortTime: workspace.changedAt,
      memberLastModified: workspace.membersChangedAt,
      link: {shareUrl: localUrl(`ws/${workspace.id}`)},
      owner: this.person(workspace.ownerId),
      createdBy: this.person(workspace.ownerId),
      modifiedBy: workspace.ownerId,
    };
  };

  meeting = (meeting: Meeting, viewer: Person) => {
    const pending = meeting.slots !== undefined;
    const attendees = meeting.attendees.map(guest => ({
      ...guest,
      self: guest.emailId === viewer.emailId,
      organizer: guest.emailId === meeting.organizer,
    }));
    return {
      eventId: meeting.id,
      mrIdOrEventId: meeting.id,
      ...(pending && {mId: meeting.id}),
      eventType: pending ? 'pending' : 'calendar',
      title: meeting.title,
      description: meeting.description,
      duration: {start: meeting.start, end: meeting.end},
      color: '#4F7DF3',
      isAllDay: meeting.isAllDay,
      isOrganizer: meeting.organizer === viewer.emailId,
      attendees,
      rooms: meeting.rooms,
      ...(meeting.attachments.length && {attachments: meeting.attachments}),
      recurrence: meeting.recurrence,
      timeZone: meeting.timeZone,
      ...(meeting.location && {where: meeting.location, location: meeting.location}),
      isOnlineMeeting: Boolean(meeting.meetingUrl),
      ...(meeting.meetingUrl && {
        meetJoin: {meetingUrl: meeting.meetingUrl},
        conferenceData: {
          iconUri: localUrl('emoji/1f4f9.png'),
          meetPoints: [
            {regionCode: '', label: meeting.meetingUrl, pin: ''},
            {regionCode: '', label: 'More phone numbers', pin: ''},
            {regionCode: 'DE', label: '+49 30 5550 0142', pin: '482 913 507'},
          ],
        },
      }),
      ...(pending && {
        placeHolderEvent: {slots: meeting.slots, invitees: attendees.filter(guest => !guest.organizer)},
      }),
    };
  };

  task = (task: Task) => {
    const {ownerId, accountId, createdOn, changedAt, ...shown} = task;
    return {
      ...shown,
      contentId: task.id,
      from: ownerId,
      owner: ownerId,
      cOn: createdOn,
      lMod: changedAt,
      accountId,
    };
  };

  notice = (notice: Notice) => ({
    _id: notice.id,
    userId: notice.userId,
    from: notice.from,
    message: {displayText: `<div>${notice.text}</div>`},
    entity: notice.entity,
    cd: {ed: {}, ...notice.cd},
    cOn: notice.cOn,
    viewedAt: notice.viewedAt ?? '',
    isRead: notice.isRead,
  });
}
