import type {RowSource} from '@/components/board/BoardList';
import {ItemWindow, type ItemKind, type Where} from '@/components/board/ItemWindow';
import {databaseManager, tableNames, type Posts} from '@/database';
import {emptyArray} from '@/lib/empty';
import {isUnsent} from '@/outbox/sendPost';

/** A post or comment with its neighbours in the list. */
export interface PostItem {
  id: string;
  post: Posts;
  /** Drawn above it. */
  older?: Posts;
  /** Drawn below it. */
  newer?: Posts;
}

const kind = (time: string): ItemKind => ({
  table: tableNames.Posts,
  time,
  serverId: 'postId',
  partOf: 'post_id',
  columns: [time, 'postId'],
});

/** The rows of a room or of a thread of comments, the newest first, followed until it is closed. */
export class PostTimeline implements RowSource<PostItem> {
  readonly window: ItemWindow<Posts>;
  rows: readonly PostItem[] = emptyArray;

  constructor(kindOfPost: ItemKind, where: Where, tell: (rows: readonly PostItem[]) => void) {
    this.window = new ItemWindow<Posts>(databaseManager.active, kindOfPost, where, posts => {
      const known = new Map(this.rows.map(row => [row.id, row]));
      this.rows = posts.map((post, at) => {
        const [newer, older] = [posts[at - 1], posts[at + 1]];
        const before = known.get(post.id);
        // The same object as before, so that its row isn't drawn again.
        return before && before.older === older && before.newer === newer
          ? before
          : {id: post.id, post, older, newer};
      });
      tell(this.rows);
    });
  }

  /** The posts that the server counts. */
  sent = () => this.window.items.filter(post => !isUnsent(post));
  settled = async () => {};
  close = () => this.window.close();
}

export const postsOfRoom = (boardId: string, tell: (rows: readonly PostItem[]) => void) =>
  new PostTimeline(
    kind('deliveredOn'),
    {board_id: [boardId], postType: ['default', 'timeline', 'email', 'forwarded']},
    tell,
  );

export const commentsOf = (postId: string, tell: (rows: readonly PostItem[]) => void) =>
  new PostTimeline(kind('createdOn'), {parentId: [postId], postType: ['comment']}, tell);
