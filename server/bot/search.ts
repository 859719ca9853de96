import {escape} from 'he';
import {isChat, isWorkspaceMember} from '../organisation/organisation';
import type {Board, Entry, Person} from '../organisation/types';
import type {World} from '../world';
import {fits} from './filters';
import {driveFiles, mails, questions} from './library';

const PAGE = 20;
const LINK = /https?:\/\//;

interface Hit {
  /** The text that must contain the searched words. */
  words: string;
  cOn: number;
  /** More values for filters and sorting, in addition to those in `shown`. */
  facts?: Record<string, unknown>;
  shown: Record<string, unknown>;
}

/**
 * The tabs whose next page the app requests with `nextPageToken`. The response contains their results in
 * `buckets`, and the results of the other tabs in `results`.
 */
const BY_TOKEN = ['meeting', 'drive', 'email'];

const textOf = (entry: Entry) =>
  entry.components
    .map(part => part.componentBody ?? '')
    .join(' ')
    .trim();
const filesOf = (entry: Entry) =>
  entry.components.flatMap(part => (part.componentFileId ? [String(part.componentData?.filename)] : []));

/**
 * Searches everything that the user has access to. The results are grouped by the tabs of the app's search
 * screen.
 */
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

  const entryHit = (type: string, entry: Entry, more: object = {}): Hit => {
    const {boardId, fromId: from, createdOn: cOn} = entry;
    const [text, files] = [textOf(entry), filesOf(entry)];
    const nsId = organisation.boards.get(boardId)?.wsId;
    return {
      words: text,
      cOn,
      facts: {
        nLinks: LINK.test(text) ? 1 : 0,
        nsId,
        to: [...(organisation.boards.get(boardId)?.members.keys() ?? [])],
      },
      shown: {
        type,
        id: entry.id,
        boardId,
        from,
        cOn,
        content: marked(text),
        files,
        nFiles: files.length,
        ...more,
      },
    };
  };
  const boardHit = (board: Board): Hit => ({
    words: board.name,
    cOn: board.createdOn,
    facts: {lMod: board.changedAt, from: board.ownerId},
    shown: {
      type: 'board',
      id: board.id,
      nsId: board.wsId,
      subType: board.type,
      title: marked(board.name),
      name: board.name,
      cOn: board.createdOn,
      payload: board.payload,
      meta: {
        logo: board.logo,
        memberCount: board.members.size,
        isObc: !!board.linkedTo,
        ...(board.linkedTo && {poc: {...board.linkedTo, wsId: board.wsId}}),
      },
    },
  });
  /**
   * Returns hits for the pages and tables of a board, and for table rows whose first column contains all
   * searched words.
   */
  const contentHits = (board: Board): Hit[] => {
    const about = {cOn: board.createdOn, facts: {nsId: board.wsId, from: board.ownerId}};
    const pages = board.pages.map((page): Hit => {
      const content = page.content.flatMap(({runs}) => runs.map(({text}) => text)).join(' ');
      const shown = {
        type: 'page',
        id: page.id,
        boardId: board.id,
        title: marked(page.name),
        content: marked(content),
      };
      return {...about, words: `${page.name} ${content}`, shown};
    });
    const tables = board.tables.flatMap((table): Hit[] => {
      const {id, name, columns} = table;
      const primaryColumn = columns[0]?.id ?? '';
      const rows = table.rows.filter(row =>
        words.every(word =>
          String(row[primaryColumn] ?? '')
            .toLowerCase()
            .includes(word),
        ),
      );
      const view = {type: 'tableView', boardId: board.id, tableId: id, subType: 'grid', title: marked(name)};
      const found = {
        type: 'tableRows',
        bId: board.id,
        id,
        wsId: board.wsId,
        name,
        columns,
        primaryColumn,
        rows,
      };
      return [
        {...about, words: name, shown: view},
        ...(words.length && rows.length ? [{...about, words: query, shown: found}] : []),
      ];
    });
    return [...pages, ...tables];
  };

  const messages = boards.filter(isChat).flatMap(board =>
    organisation
      .messagesFor(board, me.id)
      .filter(({state, components}) => state !== 'recalled' && components[0]?.componentType !== 'timeline')
      .map(message => entryHit('message', message, {messageId: message.id})),
  );
  const posts = rooms
    .filter(({type}) => type === 'discussion')
    .flatMap(board => organisation.posts.get(board.id) ?? [])
    .filter(({postType}) => postType !== 'timeline');
  const postHits = posts.map(post =>
    entryHit('post', post, post.postType === 'email' ? {subType: 'email'} : {}),
  );
  const comments = posts.flatMap(post =>
    (organisation.comments.get(post.id) ?? []).map(comment =>
      entryHit('comment', comment, {parentId: post.id}),
    ),
  );
  const workspaces = [...organisation.workspaces.values()]
    .filter(workspace => isWorkspaceMember(workspace, me.id))
    .map(({id, name, logo, members, createdOn, ownerId}): Hit => {
      const boardCount = rooms.filter(board => board.wsId === id).length;
      const meta = {logo, boardCount, memberCount: members.size};
      const shown = {type: 'workspace', id, title: marked(name), cOn: createdOn, meta};
      return {words: name, cOn: createdOn, facts: {nsId: id, from: ownerId}, shown};
    });

  const tabs: Record<string, Hit[]> = {
    workspace: [...workspaces, ...rooms.map(boardHit), ...rooms.flatMap(contentHits), ...postHits],
    message: [
      ...boards.filter(({type}) => type === 'groupChat' || type === 'discussion').map(boardHit),
      ...messages,
      ...postHits,
      ...comments,
    ],
    task: [...organisation.tasks.values()]
      .filter(({assignTo, ownerId}) => ownerId === me.id || assignTo.includes(me.id))
      .map(task => ({
        words: task.title,
        cOn: task.createdOn,
        facts: {nsId: task.wsId},
        shown: {...views.task(task), type: 'task', to: task.assignTo, title: marked(task.title)},
      })),
    meeting: [...organisation.meetings.values()]
      .filter(({attendees}) => attendees.some(guest => guest.emailId === me.emailId))
      .map(meeting => ({
        words: meeting.title,
        cOn: meeting.start,
        facts: {
          from: organisation.colleagues(me).find(({emailId}) => emailId === meeting.organizer)?.id ?? me.id,
        },
        shown: {...views.meeting(meeting, me)},
      })),
    file: rooms.filter(({type}) => type !== 'discussion').map(boardHit),
    drive: driveFiles().map(file => ({
      words: file.name,
      cOn: file.modifiedTime,
      facts: {lMod: file.modifiedTime},
      shown: file,
    })),
    email: mails().map(({sender, ...mail}) => ({
      words: `${mail.subject} ${mail.from}`,
      cOn: mail.date,
      facts: {
        title: mail.subject,
        nFiles: mail.attachments.length,
        from: [sender, organisation.colleagues(me).find(({emailId}) => emailId === sender)?.id],
      },
      shown: {...mail, subject: marked(mail.subject)},
    })),
    faq: questions.map(([question, answer]) => ({
      words: `${question} ${answer}`,
      cOn: 0,
      shown: {
        type: 'faq',
        faq_question: question,
        faq_answer_str: answer,
        faq_answer: `<p>${marked(answer)}</p>`,
      },
    })),
  };

  const [order = {fieldName: 'cOn', order: 'desc'}] = body.sort ?? [];
  const rank = ({cOn, facts}: Hit) => Number((order.fieldName === 'lMod' && facts?.lMod) || cOn);
  const containsWords = ({words: text}: Hit) => words.every(word => text.toLowerCase().includes(word));
  const requestedTab = body.tabConfig?.filter?.facetValue?.[0] ?? 'workspace';
  const found: Record<string, unknown[]> = {};
  for (const [tab, hits] of Object.entries(tabs)) {
    found[tab] = hits
      .filter(
        hit =>
          containsWords(hit) &&
          (tab !== requestedTab || fits(body.metaFilters, {cOn: hit.cOn, ...hit.shown, ...hit.facts})),
      )
      .sort((one, other) => (rank(other) - rank(one)) * (order.order === 'asc' ? -1 : 1))
      .map(({shown}) => shown);
  }

  const from = (Number(body.pageNumber) || 0) * PAGE;
  const token = Number(body.pageToken) || 0;
  const buckets = Object.entries(found).flatMap(([key, hits]) => {
    if (!hits.length) return [];
    const next = token + PAGE;
    const hasMore = hits.length > next;
    const data = BY_TOKEN.includes(key) ? hits.slice(token, next) : [];
    return [{key, doc_count: hits.length, data, hasMore, nextPageToken: hasMore ? String(next) : ''}];
  });
  const people = organisation.colleagues(me);
  const contacts = people
    .filter(({fN, lN}) => words.every(word => `${fN} ${lN}`.toLowerCase().includes(word)))
    .map(({fN, lN, emailId}) => ({title: marked(`${fN} ${lN}`), content: emailId, meta: {fn: fN}}));
  const meta = words.length ? [...workspaces, ...rooms.map(boardHit)].filter(containsWords) : [];
  return {
    template: {
      results: {
        data: found[requestedTab]?.slice(from, from + PAGE) ?? [],
        doc_count: found[requestedTab]?.length ?? 0,
        meta: {data: meta.slice(0, 5).map(({shown}) => shown)},
        contacts: {data: words.length ? contacts.slice(0, 5) : []},
      },
      tabFacet: {fieldName: 'PVTabFacet', buckets},
      users: people.map(({id}) => views.person(id)),
      boards: boards.map(board => ({
        id: board.id,
        type: board.type,
        name: board.name,
        wsId: board.wsId,
        payload: {...board.payload, tables: board.tables.map(({id, name}) => ({id, name}))},
        recentMembers: [...board.members.keys()]
          .filter(id => id !== me.id)
          .slice(0, 5)
          .map(views.person),
      })),
    },
  };
}
