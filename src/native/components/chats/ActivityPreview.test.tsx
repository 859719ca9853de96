import {act, render, screen} from '@testing-library/react-native';
import {databaseManager, tableNames, type Posts} from '@/database';
import {BoardsDao, PostsDao} from '@/database/operations';
import {signIn} from '../../../../test/signIn';
import {LastPostPreview} from './ActivityPreview';

test('the preview shows changes to the last post of a room', async () => {
  await signIn('ada');
  const grace = {id: 'grace', fN: 'Grace', lN: 'Hopper'};
  await BoardsDao.updateBoard({id: 'room', type: 'discussion', members: [grace]});
  const store = (componentBody: string) =>
    PostsDao.upsertPosts([
      {
        postId: 'p1',
        boardId: 'room',
        postType: 'default',
        from: grace,
        author: grace,
        components: [{componentId: 'c1', componentType: 'text', componentBody}],
      },
    ])();
  await store('Tomorrow at nine');
  const post = await databaseManager.active.get<Posts>(tableNames.Posts).find('p1');
  render(<LastPostPreview post={post} />);
  await screen.findByText('Grace: Tomorrow at nine');
  await act(() => store('Tomorrow at ten'));
  await screen.findByText('Grace: Tomorrow at ten');
});
