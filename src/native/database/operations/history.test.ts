import {databaseManager, tableNames, type MessageObject, type PostObject} from '@/database';
import {ItemWindow} from '@/components/board/ItemWindow';
import {moment} from '@/lib/answerAge';
import {liveLink} from '@/lib/liveLink';
import {emptyDatabases} from '../../../../test/databases';
import {signIn} from '../../../../test/signIn';
import {BoardsDao} from './index';
import {commentsOf, isFromServer, messagesOf, postsOf, serverIdOf, type ItemList} from './history';
import {MessagesDao} from './messages';
import {PostsDao} from './posts';

/** The server's list as it is at the moment, the oldest first. */
let server: number[];
let next: number;
const START = Date.UTC(2026, 5, 1);
const PAGE = 10;
const time = (number: number) => START + number * 60_000;

/** Random, and the same again for the same seed. */
const random = (seed: number) => () => {
  seed = (seed * 1_103_515_245 + 12_345) % 2 ** 31;
  return seed / 2 ** 31;
};

interface Kind {
  list: ItemList;
  page: (numbers: number[], place: object, askedAt: number) => Promise<unknown>;
  hear: (number: number) => Promise<unknown>;
  forget: (number: number) => Promise<unknown>;
}
const item = (number: number) => ({
  boardId: 'board',
  from: {id: 'bo'},
  sentOn: time(number),
  deliveredOn: time(number),
  createdOn: time(number),
  sortTime: time(number),
});
const message = (number: number): MessageObject => ({...item(number), messageId: `${number}`});
const post = (number: number): PostObject => ({...item(number), postId: `${number}`, postType: 'default'});
const comment = (number: number): PostObject => ({
  ...post(number),
  postType: 'comment',
  parentId: 'parent',
});

const KINDS: Record<string, Kind> = {
  chat: {
    list: messagesOf('board'),
    page: (numbers, place, askedAt) =>
      MessagesDao.storePage({board_id: 'board', messages: numbers.map(message), place, askedAt}),
    hear: number => MessagesDao.updateMessage(message(number)),
    forget: number => MessagesDao.deleteMessageObject(`${number}`),
  },
  room: {
    list: postsOf('board'),
    page: (numbers, place, askedAt) => PostsDao.storePage('board', numbers.map(post), {...place, askedAt}),
    hear: number => PostsDao.updatePostWithWrite(post(number)),
    forget: number => PostsDao.deletePost(`${number}`),
  },
  thread: {
    list: commentsOf('parent'),
    page: (numbers, place, askedAt) =>
      PostsDao.storePage('board', numbers.map(comment), {...place, askedAt, commentsOn: 'parent'}),
    hear: number => PostsDao.updatePostWithWrite(comment(number)),
    forget: number => PostsDao.deletePost(`${number}`),
  },
};

async function open(type: string) {
  await emptyDatabases();
  await signIn('ada');
  await BoardsDao.updateBoard({id: 'board', type, members: []});
  await PostsDao.updatePosts('board', [{...post(-1), postId: 'parent'}]);
  server = [];
  next = 0;
}
afterEach(() => liveLink.closed());

/** What the phone shows, with "…" where it knows that something is missing. */
async function shown({list}: Kind) {
  const kind = {...list, partOf: 'message_id' as const, columns: [list.time]};
  const window = new ItemWindow(databaseManager.active, kind, () => {});
  await window.showNewest(10_000);
  const items = window.items.filter(isFromServer);
  const texts = items.flatMap(one => [serverIdOf(one), ...(window.gaps.has(one.id) ? ['…'] : [])]);
  window.close();
  return {texts: texts.filter(text => text !== 'parent'), isComplete: window.isComplete};
}

/** Whether every number that the server has stands in its place, or a mark where some are missing. */
function expectNoHole(texts: string[]) {
  const known = texts.filter(text => text !== '…').map(Number);
  for (const [at, text] of texts.entries()) {
    const older = texts[at + 1];
    if (text === '…' || older === undefined || older === '…') continue;
    const between = server.filter(number => number < Number(text) && number > Number(older));
    expect([text, older, between]).toEqual([text, older, []]);
  }
  expect(known).toEqual([...known].sort((one, other) => other - one));
}

const SEEDS = Array.from({length: 8}, (_, at) => at + 1);
test.each(Object.keys(KINDS).flatMap(name => SEEDS.map(seed => [name, seed] as const)))(
  'a %s never hides a gap, whatever comes in which order (%i)',
  async (name, seed) => {
    await open(name === 'chat' ? 'groupChat' : 'discussion');
    const kind = KINDS[name];
    const chance = random(seed);
    const any = () => Math.floor(chance() * server.length);
    /** Pages answered later than asked for: what happens meanwhile is newer. */
    const underWay: (() => Promise<unknown>)[] = [];
    const ask = (from: number, to: number, place: object) => {
      const numbers = server.slice(Math.max(from, 0), to);
      const askedAt = moment();
      const whole = from <= 0 ? {hasOlder: false} : {hasOlder: true};
      underWay.push(() => kind.page(numbers, {...place, ...whole}, askedAt));
    };
    for (let step = 0; step < 60; step++) {
      const dice = chance();
      if (dice < 0.45) {
        server.push(next++);
        if (liveLink.isOpen) await kind.hear(next - 1);
      } else if (dice < 0.52 && server.length) {
        const [gone] = server.splice(any(), 1);
        if (liveLink.isOpen) await kind.forget(gone).catch(() => {});
      } else if (dice < 0.6) {
        if (liveLink.isOpen) liveLink.closed();
        else liveLink.opened();
      } else if (dice < 0.75) ask(server.length - PAGE, server.length, {isNewest: true});
      else if (dice < 0.85 && server.length) {
        const at = any();
        ask(at - PAGE, at, {joins: time(server[at])});
      } else await underWay.splice(Math.floor(chance() * underWay.length), 1)[0]?.();
      expectNoHole((await shown(kind)).texts);
    }
    for (const answer of underWay) await answer();
    // Back online, and read from the newest to the first.
    liveLink.opened();
    for (let from = server.length; from > 0; from -= PAGE) {
      const place = from === server.length ? {isNewest: true} : {joins: time(server[from])};
      ask(from - PAGE, from, place);
      await underWay.at(-1)!();
    }
    const end = await shown(kind);
    expect(end).toEqual({texts: [...server].reverse().map(String), isComplete: true});
  },
);

test('what is on its way out or being edited outlives a page without it', async () => {
  await open('groupChat');
  const {active} = databaseManager;
  await KINDS.chat.page([1, 2, 3], {isNewest: true, hasOlder: false}, moment());
  await MessagesDao.upsertNewMessage({
    clientId: 'mine',
    board_id: 'board',
    boardId: 'board',
    sentOn: time(2.5),
    components: [],
    messageState: 1,
  } as never);
  await KINDS.chat.page([1, 3], {isNewest: true, hasOlder: false}, moment());
  const left = await active.get(tableNames.Messages).query().fetchIds();
  expect(left.sort()).toEqual(['1', '3', 'mine']);
});

const HOUR = 60;
test.each(Object.keys(KINDS).flatMap(name => [-HOUR, HOUR].map(off => [name, off] as const)))(
  'what was written last in a %s stays in its order and at the end, also by a clock that is wrong by %i minutes',
  async (name, off) => {
    await open(name === 'chat' ? 'groupChat' : 'discussion');
    const kind = KINDS[name];
    liveLink.opened();
    await kind.page(
      Array.from({length: 20}, (_, at) => at),
      {isNewest: true, hasOlder: false},
      moment(),
    );
    const {list} = kind;
    const window = new ItemWindow<any>(
      databaseManager.active,
      {...list, partOf: 'message_id', columns: [list.time, 'messageState']},
      () => {},
    );
    await window.showNewest(10);
    const order = () => window.items.slice(0, 5).map(({id}) => id);

    const write = async (clientId: string, at: number) => {
      const {sortTime: _, ...mine} = name === 'thread' ? comment(at + off) : item(at + off);
      const written = {
        ...mine,
        clientId,
        board_id: 'board',
        components: [],
        messageState: 1,
        postType: 'default',
      };
      if (name === 'chat') return MessagesDao.upsertNewMessage({...written, deliveredOn: undefined});
      return PostsDao.upsertNewPost({...written, ...(name === 'thread' && {postType: 'comment'})});
    };
    const sent = async (record: any, at: number) => {
      const own = {clientId: record.clientId};
      if (name === 'chat') {
        return MessagesDao.updateMessageStatus({message: record, status: 2, data: {...message(at), ...own}});
      }
      const data = {...(name === 'thread' ? comment(at) : post(at)), ...own};
      return PostsDao.updatePostStatus({post: record, status: 2, data});
    };
    const first = await write('first', 20);
    const second = await write('second', 20.1);
    expect(order().slice(0, 3)).toEqual(['second', 'first', '19']);
    await sent(first, 20.2);
    await kind.hear(21);
    expect(order()).toEqual(['second', '21', 'first', '19', '18']);
    await write('third', 21.1);
    await sent(second, 22);
    expect(order()).toEqual(['third', 'second', '21', 'first', '19']);
    window.close();
  },
);
