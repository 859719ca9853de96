import {databaseManager, ResourceState} from '@/database';
import {
  boardPayload,
  messagePayload,
  MessagesDao,
  postPayload,
  type OutgoingMessage,
  type OutgoingPost,
  type PayloadInput,
} from '@/database/operations';
import {noteServerDate} from '@/lib/serverClock';
import {emptyDatabases} from '../../../../test/databases';
import {signIn} from '../../../../test/signIn';

jest.mock('@/platform/thumbnails', () => ({
  pictureThumbnail: async (uri: string) => {
    if (uri.includes('broken')) throw new Error('Not a picture.');
    return {uri: `${uri}.small`, path: '', width: 320, height: 240};
  },
  videoThumbnail: async () => {
    throw new Error('Not a video.');
  },
}));

beforeEach(async () => {
  await emptyDatabases();
  await signIn('me');
});

const built = (input: PayloadInput) =>
  new Promise<OutgoingMessage>(resolve => messagePayload({boardId: 'x', board_id: 'x', ...input}, resolve));
const file = (name: string, type?: string) => ({uri: `file:///${name}`, name, type, size: 12});

test('files, voice clips and text become the parts of a message, in this order', async () => {
  const mediaList = [file('a.png', 'image/png'), file('b.pdf', 'application/pdf'), file('c')];
  const {components = [], ...message} = await built({mediaList, data: {text: 'Look', mentions: []}});
  expect(message).toMatchObject({messageState: ResourceState.SENDING, from: {id: 'me'}, isEdited: false});
  expect(message).not.toHaveProperty('mentions');
  expect(
    components.map(({componentType, componentThumbnails: [thumbnail] = []}) => [
      componentType,
      thumbnail?.localFilePath,
      thumbnail?.localMainUri,
    ]),
  ).toEqual([
    ['image', 'file:///a.png.small', 'file:///a.png'],
    ['attachment', 'file:///b.pdf', 'file:///b.pdf'],
    ['attachment', 'file:///c', 'file:///c'],
    ['text', undefined, undefined],
  ]);
  expect(components[0]).toMatchObject({componentSize: '12', fileMeta: {fileName: 'a.png', fileSize: 12}});

  const clip = {...file('clip.m4a', 'audio'), duration: 3};
  const [voice] = (await built({data: clip})).components!;
  expect(voice).toMatchObject({componentType: 'audio', componentLength: '3'});
  expect(voice.componentThumbnails).toBeUndefined();
});

test('a file whose preview fails is still sent, and the callback is called once', async () => {
  const callback = jest.fn();
  const mediaList = [file('broken.png', 'image/png'), file('film.mp4', 'video/mp4')];
  messagePayload({mediaList, data: {}}, callback);
  await new Promise(resolve => setTimeout(resolve, 20));
  expect(callback).toHaveBeenCalledTimes(1);
  const [{components}] = callback.mock.calls[0];
  expect(components.map((part: any) => part.componentThumbnails[0].localFilePath)).toEqual([
    'file:///broken.png',
    '',
  ]);
});

test("a message has the server's time if the phone's clock is wrong", async () => {
  const offByMs = 3 * 60 * 60 * 1000;
  noteServerDate(new Date(Date.now() + offByMs));
  const {sentOn} = await built({data: {text: 'Now'}});
  noteServerDate(new Date());
  expect(Number(sentOn) - Date.now()).toBeGreaterThan(offByMs - 5000);
});

test('an edit keeps the listed files, the id of the text part and the time of the message', async () => {
  const sent = await built({
    mediaList: [file('a.png', 'image/png'), file('b.png', 'image/png')],
    data: {text: 'Both'},
  });
  const stored = await MessagesDao.upsertNewMessage({...sent, sentOn: 5000});
  const [kept, , text] = sent.components!;
  const edit = await built({
    data: {
      eId: stored.id,
      eMsgId: 'm',
      text: 'One',
      mediaList: [{componentId: kept.componentId, type: 'image'}],
    },
  });
  expect(edit).toMatchObject({clientId: stored.id, messageId: 'm', sentOn: 5000, isEdited: true});
  expect(edit.components).toEqual([
    expect.objectContaining({componentId: kept.componentId, componentThumbnails: kept.componentThumbnails}),
    {componentId: text.componentId, componentType: 'text', componentBody: 'One'},
  ]);
  await MessagesDao.upsertNewMessage(edit);
  expect(await databaseManager.active.get('Components').query().fetchCount()).toBe(2);

  const unknown = await built({data: {eId: 'unknown', text: 'New'}});
  expect(unknown).toMatchObject({clientId: 'unknown', isEdited: false});

  jest.spyOn(stored.components, 'fetch').mockRejectedValueOnce(new Error('Unreadable'));
  await expect(messagePayload({data: {eId: stored.id, text: 'Two'}})).rejects.toThrow('Unreadable');
});

test('an edit keeps parts without an id once', async () => {
  const components = [
    {componentType: 'text', componentBody: 'Call him'},
    {componentType: 'contact', componentData: {phone: '+49 30 123456'}},
  ];
  const {id} = await MessagesDao.upsertNewMessage({...(await built({data: {}})), components});
  const mediaList = [{componentId: '', type: 'contact'}];
  const edit = await built({data: {eId: id, text: 'Call her', mediaList}});
  const edited = await MessagesDao.upsertNewMessage(edit);
  const parts = await edited.components.fetch();
  expect(
    parts.map(({componentType, componentBody, componentData}) => [
      componentType,
      componentBody || componentData,
    ]),
  ).toEqual([
    ['text', 'Call her'],
    ['contact', components[1].componentData],
  ]);
});

test.each([
  ['a comment', {postId: 'p'}, {}, {parentId: 'p', postType: 'comment'}],
  ['an edited post', {}, {ePostId: 'e'}, {postId: 'e', parentId: 'e', postType: 'default'}],
])('the payload of %s contains the id of the post', async (_, input, data, expected) => {
  const payload = await new Promise<OutgoingPost>(resolve => postPayload({...input, data}, resolve));
  expect(payload).toMatchObject({...expected, deliveredOn: payload.sentOn, createdOn: payload.sentOn});
});

test.each([
  [['bo'], {type: 'directChat', groupChat: false, membersCount: 2}],
  [['bo', 'cy'], {type: 'groupChat', groupChat: true, membersCount: 3}],
])('a new chat with %p has the right type and number of members', (toList, expected) => {
  expect(boardPayload({toList, message: {clientId: 'm'}})).toMatchObject({
    ...expected,
    id: 'm',
    clientId: 'm',
  });
});
