import {mkdirSync, writeFileSync} from 'node:fs';
import {databaseManager, ResourceState, tableNames, type Boards, type Messages, type Posts} from '@/database';
import {
  messagePayload,
  MessagesDao,
  postPayload,
  PostsDao,
  type ComposeData,
  type MediaListItem,
} from '@/database/operations';
import {isNeverSent} from '@/database/operations/history';
import {outgoingFolder} from '@/platform/files';
import {apiClient} from '@/store/api';
import {openSyncedApp, stored, until, type TestApp} from '../../../test/app';
import {changeAppState} from '../../../test/appState';
import {random} from '../../../test/random';
import {comeOnline} from '../../../test/reachability';
import {deleteUnsent} from './deleteUnsent';
import {retryPost} from './sendPost';
import {UploadManager} from './UploadManager';

jest.mock('@/platform/files', () => jest.requireActual('../../../test/files'));
jest.mock('@/platform/thumbnails', () => {
  const small = async () => ({path: require.resolve('../assets/lock.png')});
  return {pictureThumbnail: small, videoThumbnail: small};
});
jest.mock('@/platform/reachability', () => jest.requireActual('../../../test/reachability'));

const {SENDING, SENT, FAILED} = ResourceState;
const wait = (ms: number) => new Promise(resolve => setTimeout(resolve, ms));

/** A message, post or comment that the user has written. */
interface Written {
  item: Messages | Posts;
  kind: string;
  /** The newest version that is stored on the phone. */
  text: string;
  photos: MediaListItem[];
  isDeleted: boolean;
  /** Whether later items may arrive first, because this one had photos or its request has failed. */
  mayBeLate: boolean;
}

let app: TestApp;
let interceptor = 0;
afterEach(async () => {
  apiClient.interceptors.request.eject(interceptor);
  await app.close();
});

/** Set SEEDS=100 FROM=1000 in the environment to run 100 other random sequences. */
const {SEEDS = 3, FROM = 1} = process.env;
test.each(Array.from({length: Number(SEEDS)}, (_, at) => at + Number(FROM)))(
  'everything arrives once, in order and in its newest version, and nothing that was deleted (seed %i)',
  async seed => {
    app = await openSyncedApp();
    const {controls} = app.server;
    const {organisation} = controls.world;
    controls.setDedupe(seed % 2 === 0);
    const chance = random(seed * 7919);
    const pick = <T>(list: readonly T[]): T => list[Math.floor(chance() * list.length)];
    const [chat] = await stored<Boards>(tableNames.Boards, {name: 'Launch crew'});
    const [room] = await stored<Boards>(tableNames.Boards, {name: 'Roadmap'});
    const [{id: postId}] = organisation.posts.get(room._id)!;
    const all: Written[] = [];

    const contentOf = (components: any[]) =>
      components.map(part => part.componentData?.filename ?? part.componentBody).sort();
    const newestOf = ({text, photos}: Written) => [text, ...photos.map(({name}) => name)].sort();
    const outdated: unknown[] = [];
    interceptor = apiClient.interceptors.request.use(request => {
      const {clientId, components} = request.data ?? {};
      const one = all.find(({item}) => clientId && item.clientId === clientId);
      if (one?.isDeleted) outdated.push([contentOf(components), 'after its deletion']);
      else if (one && `${contentOf(components)}` !== `${newestOf(one)}`)
        outdated.push([contentOf(components), newestOf(one)]);
      return request;
    });

    let count = 0;
    function takePhoto(): MediaListItem {
      const name = `${count++}.png`;
      const path = `${outgoingFolder}/${name}`;
      mkdirSync(outgoingFolder, {recursive: true});
      writeFileSync(path, name);
      return {name, size: name.length, path, uri: `file://${path}`, type: 'image/png', componentId: name};
    }
    async function store(kind: string, data: ComposeData): Promise<Messages | Posts> {
      const {id: board_id, _id: boardId} = kind === 'message' ? chat : room;
      const input = {board_id, boardId, data};
      if (kind === 'message') return MessagesDao.upsertNewMessage(await messagePayload(input));
      return PostsDao.upsertNewPost(await postPayload({...input, ...(kind === 'comment' && {postId})}));
    }
    const send = (item: Messages | Posts) =>
      void ('postId' in item ? UploadManager.addPost(item) : UploadManager.addMessage(item));

    async function write() {
      const kind = pick(['message', 'post', 'comment']);
      const text = `${kind} ${count++}`;
      const photos = chance() < 0.2 ? [takePhoto()] : [];
      const item = await store(kind, {text, mediaList: photos});
      all.push({item, kind, text, photos, isDeleted: false, mayBeLate: photos.length > 0});
      send(item);
    }
    async function edit(one: Written) {
      const {item, kind} = one;
      if (one.isDeleted || kind !== 'post') return; // the others can't be edited before they are sent
      const text = `${one.text}, edited`;
      const photos = pick([one.photos, one.photos.slice(1), [...one.photos, takePhoto()]]);
      one.mayBeLate ||= photos.length > 0;
      await store(kind, {eId: item.id, ePostId: (item as Posts).postId, text, mediaList: photos});
      Object.assign(one, {text, photos});
      send(item);
    }
    async function remove(one: Written) {
      if (one.isDeleted || !isNeverSent(one.item)) return;
      await deleteUnsent(one.item);
      one.isDeleted = true;
    }
    async function retryFailed() {
      for (const one of all.filter(({isDeleted, item}) => !isDeleted && item.messageState === FAILED)) {
        one.mayBeLate = true;
        if ('postId' in one.item) await retryPost(one.item);
        else {
          await MessagesDao.updateMessageStatus({message: one.item, status: SENDING});
          send(one.item);
        }
      }
    }
    const path = /(messages|posts|comments|chunk)(\/[\w-]+)?$/;
    const disturb: (() => unknown)[] = [
      () => controls.fail({path, delayMs: chance() * 80}),
      () => controls.fail({path, drop: pick(['before', 'after'])}),
      () => controls.fail({path, status: 500}),
      () => void databaseManager.active.write(() => wait(chance() * 50)), // as during a sync
      async () => {
        controls.fail({path, drop: pick(['before', 'after']), times: 3});
        changeAppState('background');
        await wait(chance() * 50);
        controls.recover();
        changeAppState('active');
      },
    ];

    for (let step = 0; step < 60; step++) {
      const dice = chance();
      if (dice < 0.3 || !all.length) await write();
      else if (dice < 0.45) await edit(pick(all.slice(-4)));
      else if (dice < 0.55) await remove(pick(all.slice(-4)));
      else if (dice < 0.6) await retryFailed();
      else if (dice < 0.8) await pick(disturb)();
      else await wait(chance() * 30);
    }
    controls.recover();
    const living = () => all.filter(({isDeleted}) => !isDeleted);
    const onServer = ({item}: Written) =>
      [...organisation.entries.values()].filter(({clientId}) => clientId === item.clientId);
    await until(async () => {
      comeOnline();
      await retryFailed();
      const isLeft = all.some(
        one => one.isDeleted && onServer(one).some(({components}) => components.length),
      );
      return !isLeft && living().every(({item}) => item.messageState === SENT);
    }, 10_000);

    expect(outdated).toEqual([]);
    expect(living().map(one => onServer(one).map(({components}) => contentOf(components)))).toEqual(
      living().map(one => [newestOf(one)]),
    );
    const posted = controls.requests.flatMap(({method, body}) => (method === 'POST' && body?.clientId) || []);
    const isInOrder = ({item, mayBeLate}: Written) =>
      !mayBeLate && posted.filter(clientId => clientId === item.clientId).length === 1;
    const arrived = [...organisation.entries.values()].map(({clientId}) => clientId);
    for (const kind of ['message', 'post', 'comment']) {
      const ids = living().flatMap(one => (one.kind === kind && isInOrder(one) ? one.item.clientId : []));
      expect(arrived.filter(clientId => clientId && ids.includes(clientId))).toEqual(ids);
    }
  },
  60_000,
);
