import {tableNames, type Boards} from '@/database';
import {PostsDao} from '@/database/operations';
import {navigate} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {openSyncedApp, stored, text, until} from '../../../../test/app';
import {openPostOrComment} from './openPostOrComment';

jest.mock('@/lib/navigationService', () => ({
  ...jest.requireActual('@/lib/navigationService'),
  navigate: jest.fn(),
}));

test('a comment opens on the screen of its post, even if only the comment is stored', async () => {
  const app = await openSyncedApp();
  const [room] = await stored<Boards>(tableNames.Boards, {name: 'Feedback wall'});
  const [{id: postId}] = app.server.controls.world.organisation.posts.get(room._id)!;
  const client = await app.as('demo');
  const {body} = await client.post(`/api/1.1/zv/boards/${room._id}/posts/${postId}/comments`, {
    components: text('The file'),
  });
  await PostsDao.updatePosts(room._id, [body]);
  expect(await PostsDao.getSinglePost(postId)).toBeNull();

  await openPostOrComment(room, body.postId);
  const [route, params] = await until(() => jest.mocked(navigate).mock.lastCall as [string, any] | undefined);
  expect([route, params.post.postId]).toEqual([ROUTE_NAMES.COMMENT_SECTION, postId]);
  await app.close();
});
