import {databaseManager, type BoardObject, type QueryItems, type UserObject} from '@/database';
import {MessagesDao, SyncDao} from '@/database/operations';
import {threadsOf, ThreadWatch, type Thread} from '@/screens/chats/list/watchThreads';

const FEW = 250;
const MANY = 5000;
const RUNS = 25;
const START = Date.UTC(2026, 0, 1);

const people: UserObject[] = Array.from({length: 50}, (_, at) => ({
  id: `u${at}`,
  fN: `First ${at}`,
  lN: `Last ${at}`,
  emailId: `u${at}@acme.test`,
}));

const message = (board: number, id: string, sentOn: number) => ({
  clientId: id,
  messageId: id,
  boardId: `board-${board}`,
  from: people[board % people.length],
  sentOn,
  deliveredOn: sentOn,
  sortTime: sentOn,
  state: 'default',
  groupMessage: true,
  components: [{componentId: 'c', componentType: 'text', componentBody: `Message ${id}`}],
});

function chat(at: number): BoardObject {
  const members = [0, 1, 2].map(next => people[(at + next) % people.length]);
  const last = message(at, `message-${at}`, START + at);
  return {
    id: `board-${at}`,
    type: 'groupChat',
    name: `Chat ${at}`,
    isMember: true,
    creator: members[0],
    members,
    recentMembers: members,
    messages: [last],
    lastActivity: last,
    sortTime: START + at,
    laMod: START + at,
  };
}

const median = (times: number[]) => [...times].sort((a, b) => a - b)[Math.floor(times.length / 2)];

/** Measures how long the list of chats takes to open, and to show a message that arrives. */
async function measure(count: number) {
  const boards = Array.from({length: count}, (_, at) => chat(at));
  databaseManager.setActiveDB(`threads-${count}`);
  await SyncDao.initialSync({
    msgBoardsData: {boards, resolveMembers: people, messageBoards: {all: {moreAvailable: false}}},
  } as any);

  const name = `threads-${count}`;
  const openings: number[] = [];
  for (let turn = 0; turn < RUNS; turn++) {
    databaseManager.setActiveDB(name); // like a restart: no records are in memory
    const start = performance.now();
    const filter = {id: 'everything'} as QueryItems;
    const watch = await new Promise<ThreadWatch>(resolve => {
      const opened: ThreadWatch = new ThreadWatch(databaseManager.active, threadsOf(filter, 'all'), () =>
        resolve(opened),
      );
    });
    openings.push(performance.now() - start);
    watch.stop();
  }

  let tell: (threads: Thread[]) => void = () => {};
  const watch = new ThreadWatch(
    databaseManager.active,
    threadsOf({id: 'everything'} as QueryItems, 'all'),
    threads => tell(threads),
  );
  await new Promise(resolve => (tell = resolve));
  const arrivals: number[] = [];
  for (let turn = 0; turn < RUNS; turn++) {
    const at = count - 20 - turn;
    const arrived = message(at, `new-${turn}`, START + count + turn);
    const start = performance.now();
    const shown = new Promise<void>(resolve => {
      tell = ([first]) => first.row.preview.endsWith(`new-${turn}`) && resolve();
    });
    await MessagesDao.updateMessage(arrived as any);
    await shown;
    arrivals.push(performance.now() - start);
  }
  watch.stop();
  return {opening: median(openings), arrival: median(arrivals)};
}

/** Measures the list with many chats and with few. The times must not grow with the number of chats. */
export async function run() {
  const few = await measure(FEW);
  const many = await measure(MANY);
  return [
    {name: `Opening the list of ${MANY} chats`, value: many.opening, unit: 'ms', limit: 100},
    {name: `… compared with ${FEW} chats`, value: many.opening / few.opening, unit: 'x', limit: 2},
    {
      name: `Storing and showing a new message among ${MANY} chats`,
      value: many.arrival,
      unit: 'ms',
      limit: 50,
    },
    {name: `… compared with ${FEW} chats`, value: many.arrival / few.arrival, unit: 'x', limit: 2},
  ];
}
