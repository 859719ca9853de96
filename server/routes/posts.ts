import {escape} from 'he';
import {badRequest, forbidden, notFound} from '../http/errors';
import type {Call, Router} from '../http/router';
import {tellMentioned, tellNotice, tellPost, tellSelf} from '../events';
import type {Board, Person, Post} from '../organisation/types';
import type {World} from '../world';
import {page, checkedContent} from './input';
import {react} from './messages';

/** Posts in rooms and documents, comments on them, and replies to comments. */
export function postRoutes(on: Router, world: World) {
  const POSTS = '/api/1.1/zv/boards/:boardId/posts';
  const COMMENTS = `${POSTS}/:postId/comments`;
  const org = () => world.organisation;
  const view = (post: Post, me: Person) => world.views.post(post, me.id);

  function postsOf(board: Board, {me, query}: Call) {
    const newestFirst = [...(org().posts.get(board.id) ?? [])].reverse();
    const {offset, limit} = page(query, board.type === 'document' ? 500 : 40);
    const named = query.get('postId');
    const at = named ? newestFirst.findIndex(post => post.id === named) : 0;
    if (at < 0) throw notFound('This post');
    const from = Math.max(0, at + (named && offset >= 0 ? offset - Math.floor(limit / 2) : offset));
    return {
      posts: newestFirst.slice(from, from + limit).map(post => view(post, me)),
      moreAvailable: from + limit < newestFirst.length,
      total: newestFirst.length,
    };
  }
  on.get(POSTS, call => postsOf(org().board(call.me, call.params.boardId), call));

  const findPost = (me: Person, id: string, isComment = false) => {
    const post = org().post(me, id);
    if ((post.postType === 'comment') !== isComment) throw notFound(isComment ? 'This comment' : 'This post');
    return post;
  };
  on.get(`${POSTS}/:postId`, ({me, params}) => [view(findPost(me, params.postId), me)]);

  const findByClientId = (me: Person, clientId?: string) => {
    const entry = world.dedupe && clientId ? org().entryByClientId(me.id, clientId) : undefined;
    return entry && 'postType' in entry ? entry : undefined;
  };

  on.post(POSTS, call => {
    const {me, params} = call;
    const board = org().board(me, params.boardId);
    if (org().accessTo(board, me.id) < 25) throw forbidden('You may read this room, but not post in it.');
    const content = checkedContent(org(), call);
    const earlier = findByClientId(me, content.clientId);
    if (earlier) return view(earlier, me);
    const quotedText = board.type === 'document' ? String(call.body.templateData?.hTxt ?? '') : undefined;
    const post = org().addPost(board, {...content, boardId: board.id, fromId: me.id, quotedText});
    tellPost(world, post, 'p');
    tellMentioned(world, post, me);
    world.wrote(post.id, me);
    return view(post, me);
  });

  on.put(POSTS, ({me, params, body}) => {
    const board = org().memberBoard(me, params.boardId);
    if (body.markUnreadPostId !== undefined) {
      org().markUnread(board, me.id, body.markUnreadPostId);
      tellSelf(world, me.id, {t: 'zbu', payload: {boardId: board.id}});
    } else if (body.markReadPostId !== undefined) {
      org().markRead(board, me.id, body.markReadPostId);
    } else throw badRequest('markReadPostId is required.');
    const {unread, lastReadId} = board.members.get(me.id)!;
    const mark = {boardId: board.id, lastReadPostId: lastReadId, unreadCount: unread};
    if (body.markReadPostId !== undefined) tellSelf(world, me.id, {t: 'pr', payload: mark});
    return mark;
  });

  /** Edits a post or a comment. */
  on.put(`${POSTS}/:postId`, call => {
    const post = org().post(call.me, call.params.postId);
    if (post.fromId !== call.me.id) throw forbidden('This post is not yours.');
    const {clientId: _, ...content} = checkedContent(org(), call);
    Object.assign(post, content, {isEdited: true});
    org().noteFiles(post);
    org().touch(org().boards.get(post.boardId)!);
    tellPost(world, post, 'pe');
    return view(post, call.me);
  });

  function remove(me: Person, post: Post) {
    const board = org().boards.get(post.boardId)!;
    const mayDelete = post.fromId === me.id || org().accessTo(board, me.id) === 50;
    if (!mayDelete) throw forbidden('Only the author or an owner can delete this.');
    org().removePost(post);
    org().touch(board);
    tellPost(world, post, post.postType === 'comment' ? 'pcd' : 'pd');
    const parent = org().entries.get(post.parentId);
    if (parent && 'postType' in parent) tellPost(world, parent, 'pe');
    return {SUCCESS: true};
  }
  on.delete(`${POSTS}/:postId`, ({me, params}) => remove(me, findPost(me, params.postId)));
  on.delete(`${COMMENTS}/:commentId`, ({me, params}) => remove(me, findPost(me, params.commentId, true)));

  const changeReaction = ({me, params, body}: Call) => {
    const post = org().post(me, params.commentId ?? params.postId);
    react(post, me.id, body.emotion);
    org().touch(org().boards.get(post.boardId)!);
    tellPost(world, post, 'pe', 'zv_post_emotion');
    return {emotion: world.views.emotion(post)};
  };
  on.put(`${POSTS}/:postId/actions`, changeReaction);
  on.put(`${COMMENTS}/:commentId/actions`, changeReaction);

  on.get(`${POSTS}/:postId/trace`, ({me, params}) => {
    const post = findPost(me, params.postId);
    const board = org().boards.get(post.boardId)!;
    return {
      members: [...board.members.keys()]
        .filter(id => id !== post.fromId)
        .map(id => {
          const {fN, lN, color, icon} = org().person(id);
          return {id, fN, lN, color, icon, deliveredAt: post.createdOn, readAt: post.readAt[id] ?? null};
        }),
    };
  });

  // Comments, and replies to them

  const commentsOn = (parentId: string, {me, query}: Call, usual: number) => {
    const newestFirst = [...(org().comments.get(parentId) ?? [])].reverse();
    const {offset, limit} = page(query, usual);
    return {
      comments: newestFirst
        .slice(Math.max(0, offset), Math.max(0, offset) + limit)
        .map(comment => view(comment, me)),
      moreAvailable: offset + limit < newestFirst.length,
    };
  };
  on.get(COMMENTS, call => commentsOn(findPost(call.me, call.params.postId).id, call, 500));
  on.get(`${COMMENTS}/:commentId/replies`, call =>
    commentsOn(findPost(call.me, call.params.commentId, true).id, call, 500),
  );
  on.get(`${COMMENTS}/:commentId`, ({me, params}) => [view(findPost(me, params.commentId, true), me)]);

  function comment(call: Call, parent: Post, t: 'pc' | 'pcr') {
    const {me} = call;
    const board = org().board(me, parent.boardId);
    const content = checkedContent(org(), call);
    const earlier = findByClientId(me, content.clientId);
    if (earlier) return view(earlier, me);
    const post = org().addPost(board, {
      ...content,
      boardId: board.id,
      fromId: me.id,
      postType: 'comment',
      parentId: parent.id,
    });
    tellPost(world, post, t);
    tellPost(world, parent, 'pe'); // updates the number of comments
    if (parent.fromId !== me.id) {
      tellNotice(world, {
        userId: parent.fromId,
        from: me.id,
        text: `<b>${escape(`${me.fN} ${me.lN}`)}</b> commented on your post in <b>${escape(board.name)}</b>`,
        entity: 'posts',
        cd: {t: 'pc', ed: {boardId: board.id, postId: parent.id, id: post.id, postType: 'comment'}},
      });
    }
    world.wrote(post.id, me);
    return view(post, me);
  }
  on.post(COMMENTS, call => {
    const parent = findPost(call.me, call.params.postId);
    const {status} = call.body;
    if (status === 'close' || status === 'reopen') {
      parent.status = status;
      tellPost(world, parent, 'pe');
      return {_id: parent.id, status};
    }
    return comment(call, parent, 'pc');
  });
  on.post(`${COMMENTS}/:commentId/replies`, call =>
    comment(call, findPost(call.me, call.params.commentId, true), 'pcr'),
  );
}
