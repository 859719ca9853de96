import {fireEvent, render, screen, waitFor} from '@testing-library/react-native';
import {databaseManager, tableNames, type Posts} from '@/database';
import {BoardsDao, PostsDao} from '@/database/operations';
import {openSound} from '@/platform/audioPlayer';
import type {fileActions} from '@/store/actions/files';
import {signIn} from '../../../../../test/signIn';
import {ForwardPostScreen} from './ForwardPostScreen';

jest.mock('@/platform/files', () => require('../../../../../test/files'));
jest.mock('@/platform/audioPlayer', () => ({isAddress: () => true, openSound: jest.fn()}));
jest.mock('react-native-webview', () => ({WebView: 'WebView'}));
jest.mock('@/components/Header', () => ({Header: () => null}));
jest.mock('../list/useFilter', () => ({useFilter: () => undefined}));
jest.mock('@/store/storeRef', () => ({
  dispatch: ({callBack}: ReturnType<typeof fileActions.downloadAtatchment>) =>
    callBack?.({mediaUrl: 'https://a.test/voice'}),
}));

test('a voice message in the preview of a post plays until the screen closes', async () => {
  await signIn('ada');
  const grace = {id: 'grace', fN: 'Grace', lN: 'Hopper'};
  await BoardsDao.updateBoard({id: 'room', type: 'discussion', members: [grace]});
  const components = [
    {componentId: 'v', componentType: 'audio', componentFileId: 'f', componentLength: '00:05'},
  ];
  const sent = {postId: 'p1', boardId: 'room', postType: 'default', classification: 'POSTS', deliveredOn: 1};
  await PostsDao.upsertPosts([{...sent, from: grace, author: grace, components}])();
  const sound = {play: jest.fn(), release: jest.fn(), duration: () => 5000, isPlaying: () => true};
  jest.mocked(openSound).mockResolvedValue(sound as never);
  const post = await databaseManager.active.get<Posts>(tableNames.Posts).find('p1');
  const {unmount} = render(<ForwardPostScreen {...({route: {params: {post}}} as any)} />);
  fireEvent.press(screen.getByRole('button', {name: 'Preview'}));
  fireEvent.press(await screen.findByRole('button', {name: 'Play'}));
  await waitFor(() => expect(sound.play).toHaveBeenCalled());
  expect(openSound).toHaveBeenCalledWith('https://a.test/voice', expect.anything());
  unmount();
  expect(sound.release).toHaveBeenCalled();
});
