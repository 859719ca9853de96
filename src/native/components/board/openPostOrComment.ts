import type {Boards} from '@/database';
import {PostsDao} from '@/database/operations';
import {navigate, noteTap} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {fetchPost} from '../notifications/targets';
import {openBoard, tellNotOpened} from './openBoard';

/**
 * Opens a room at the post or comment with this server id. A comment is shown on the screen of its post,
 * because the list of a room has only posts. The post is loaded if only its comment is stored.
 */
export async function openPostOrComment(room: Boards, id: string): Promise<void> {
  const item = await PostsDao.getSinglePost(id);
  if (item?.postType !== 'comment') return void openBoard(room, {postId: id});
  const {parentId} = item;
  const mayOpen = noteTap();
  const post =
    (await PostsDao.getSinglePost(parentId)) ?? (await fetchPost(room._id, parentId, tellNotOpened));
  if (post && mayOpen()) navigate(ROUTE_NAMES.COMMENT_SECTION, {post, boardId: room._id});
}
