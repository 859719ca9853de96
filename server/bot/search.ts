import {escape} from 'he';
import {isChat, isWorkspaceMember} from '../organisation/organisation';
import type {Entry, Person} from '../organisation/types';
import type {World} from '../world';

const PAGE = 20;
type Hit = {cOn: number; words: string; [field: string]: unknown};

/** Search over everything the person may read, sorted into the tabs that the app shows. */
export function search({organisation, views}: World, me: Person, query: string, body: any) {
  const words = query.toLowerCase().split(/\s+/).filter(Boolean);
  const marked = (text: string) => {
    const found = words.find(word => text.toLowerCase().includes(word));
    if (!found) return escape(text);
    const at = text.toLowerCase().indexOf(found);
    const end = at + found.length;
    const hit = `<span class="highlightText">${escape(text.slice(at, end))}</span>`;
    return escape(text.slice(0, at)) + hit + escape(text.slice(end));
  };

  const boards = [...organisation.boards.values()].filter(board => board.members.has(me.id));
  const rooms = boards.filter(board => !isChat(board));
  const textOf = (entry: Entry) =>
    entry.components
      .map(part => part.componentBody ?? '')
      .join(' ')
      .trim();
  const filesOf = (entry: Entry) =>
    entry.components.flatMap(part => (part.componentFileId ? [String(part.componentData?.filename)] : []));
  const written = (entry: Entry) => ({
    boardId: entry.boardId,
    from: entry.fromId,
    cOn: entry.createdOn,
    content: marked(textOf(entry)),
    files: filesOf(entry),
    nFiles: filesOf(entry).length,
    words: textOf(entry),
  });
  const boardHit = (board: (typeof boards)[number]): Hit => ({
    type: 'board',
    id: board.id,
    nsId: board.wsId,
    subType: board.type,
    title: marked(board.name),
    name: board.name,
    cOn: board.createdOn,
    payload: board.payload,
    meta: {logo: board.logo, memberCount: board.members.size},
    words: board.name,
  });

  const messages = boards.filter(isChat).flatMap(board =>
    organisation
      .messagesFor(board, me.id)
      .filter(({state}) => state !== 'recalled')
      .map((message): Hit => ({type: 'message', id: message.id, messageId: message.id, ...written(message)})),
  );
  const posts = rooms.flatMap(board =>
    (organisation.posts.get(board.id) ?? []).flatMap(post => [
      {type: 'post', id: post.id, nsId: board.wsId, ...written(post)},
      ...(organisation.comments.get(post.id) ?? []).map(comment => ({
        type: 'comment',
        id: comment.id,
        parentId: post.id,
        ...written(comment),
      })),
    ]),
  ) as Hit[];
  const workspaces = [...organisation.workspaces.values()]
    .filter(workspace => isWorkspaceMember(workspace, me.id))
    .map((workspace): Hit => {
      const boardCount = rooms.filter(board => board.wsId === workspace.id).length;
      const meta = {logo: workspace.logo, boardCount, memberCount: workspace.members.size};
      const title = marked(workspace.name);
      return {
        type: 'workspace',
        id: workspace.id,
        title,
        cOn: workspace.createdOn,
        meta,
        words: workspace.name,
      };
    });

  const tabs: Record<string, Hit[]> = {
    workspace: [...workspaces, ...rooms.map(boardHit), ...posts.filter(({type}) => type === 'post')],
    message: [...messages, ...posts],
    task: [...organisation.tasks.values()]
      .filter(({assignTo, ownerId}) => ownerId === me.id || assignTo.includes(me.id))
      .map(task => ({
        ...views.task(task),
        type: 'task',
        to: task.assignTo,
        title: marked(task.title),
        cOn: task.createdOn,
        words: task.title,
      })),
    meeting: [...organisation.meetings.values()]
      .filter(({attendees}) => attendees.some(guest => guest.emailId === me.emailId))
      .map(meeting => ({...views.meeting(meeting, me), cOn: meeting.start, words: meeting.title})),
    file: rooms.filter(({type}) => type !== 'discussion').map(boardHit),
    drive: [],
    email: [],
    faq: [],
  };
  const found: Record<string, Omit<Hit, 'words'>[]> = {};
  for (const [tab, hits] of Object.entries(tabs)) {
    found[tab] = hits
      .filter(hit => words.every(word => hit.words.toLowerCase().includes(word)))
      .sort((one, other) => other.cOn - one.cOn)
      .map(({words: _, ...shown}) => shown);
  }

  const tab = body.tabConfig?.filter?.facetValue?.[0] ?? 'workspace';
  const from = (Number(body.pageNumber) || 0) * PAGE;
  const token = Number(body.pageToken) || 0;
  const buckets = Object.entries(found).flatMap(([key, hits]) => {
    if (!hits.length) return [];
    const next = token + PAGE;
    const hasMore = hits.length > next;
    const data = ['meeting', 'drive', 'email'].includes(key) ? hits.slice(token, next) : [];
    return [{key, doc_count: hits.length, data, hasMore, nextPageToken: hasMore ? String(next) : ''}];
  });
  const people = organisation.colleagues(me);
  const matching = people.filter(({fN, lN}) =>
    words.every(word => `${fN} ${lN}`.toLowerCase().includes(word)),
  );
  const contacts = matching.map(({fN, lN, emailId}) => ({
    title: marked(`${fN} ${lN}`),
    content: emailId,
    meta: {fn: fN},
  }));
  const meta = [...workspaces, ...rooms.map(boardHit)].filter(hit =>
    words.every(word => hit.words.toLowerCase().includes(word)),
  );
  return {
    template: {
      results: {
        data: (found[tab] ?? []).slice(from, from + PAGE),
        doc_count: found[tab]?.length ?? 0,
        meta: {data: meta.slice(0, 5).map(({words: _, ...shown}) => shown)},
        contacts: {data: words.length ? contacts.slice(0, 5) : []},
      },
      tabFacet: {fieldName: 'PVTabFacet', buckets},
      users: people.map(({id}) => views.person(id)),
      boards: boards.map(board => ({
        id: board.id,
        type: board.type,
        name: board.name,
        wsId: board.wsId,
        payload: {tables: board.tables.map(({id, name}) => ({id, name}))},
        recentMembers: [...board.members.keys()]
          .filter(id => id !== me.id)
          .slice(0, 5)
          .map(views.person),
      })),
    },
  };
}
