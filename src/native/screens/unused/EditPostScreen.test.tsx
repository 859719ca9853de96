import {fireEvent, render, screen} from '@testing-library/react-native';
import {Provider} from 'react-redux';
import {tableNames, type Posts} from '@/database';
import {BoardsDao, PostsDao} from '@/database/operations';
import {store} from '@/store/store';
import {openApp, stored, until, type TestApp} from '../../../../test/app';
import {EditPostScreen} from './EditPostScreen';

jest.mock('@/platform/files', () => require('../../../../test/files'));
jest.mock('@/platform/audioPlayer', () => ({isAddress: () => true, openSound: jest.fn()}));
jest.mock('@/platform/permissions', () => ({requestPermissions: jest.fn()}));
jest.mock('@/platform/recorder', () => ({startRecording: jest.fn(), mayRecord: async () => true}));

let app: TestApp;
beforeEach(async () => {
  app = await openApp();
});
afterEach(() => app.close());

test('an edited post keeps its file and its position', async () => {
  const {organisation} = app.server.controls.world;
  const room = [...organisation.boards.values()].find(({name}) => name === 'Roadmap')!;
  const client = await app.as('demo');
  const {body} = await client.get(`/api/1.1/zv/boards/${room.id}/posts`);
  await BoardsDao.updateBoard({id: room.id, type: 'discussion', name: 'Roadmap'});
  await PostsDao.updatePosts(room.id, body.posts);
  const plan = body.posts.find((one: any) => JSON.stringify(one.components).includes('autumn-plan.pdf'));
  const post = {
    ...plan,
    components: [...plan.components, {componentType: 'text', componentBody: 'A &amp; B'}],
  };
  render(
    <Provider store={store}>
      <EditPostScreen
        navigation={{isFocused: () => true} as any}
        route={{key: 'edit', name: 'Edit Post', params: {post}}}
      />
    </Provider>,
  );
  const input = await until(() => screen.queryByDisplayValue(/^Draft of .* A & B$/));
  fireEvent.changeText(input, 'The plan');
  fireEvent.press(screen.getByRole('button', {name: 'Send'}));

  const onServer = organisation.entries.get(plan.postId)!;
  await until(() => onServer.isEdited);
  expect(onServer.components.map(({componentType}) => componentType).sort()).toEqual(['attachment', 'text']);
  const [edited] = await stored<Posts>(tableNames.Posts, {postId: plan.postId});
  expect(Number(edited.deliveredOn)).toBe(plan.deliveredOn);
});
