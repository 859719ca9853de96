import {all, call, put, spawn} from 'redux-saga/effects';
import {type PostObject} from '@/database';
import {BoardsDao, PostsDao} from '@/database/operations';
import {ageOf} from '@/lib/answerAge';
import {nothing} from '@/lib/empty';
import {present} from '@/lib/lists';
import {goBack} from '@/lib/navigationService';
import {
  type discussionActions,
  discussionActionTypes as types,
  type CommentKeys,
  type PageKeys,
  type PostKeys,
} from '@/store/actions/discussion';
import {showLoader} from '@/store/actions/home';
import {takeEvery, takeLatest, takeLatestOfEach} from '@/store/effects';
import type {Of} from '@/store/reducer';
import {postOnce} from './makeOnce';
import {attempt, keep, loading, orGone, server, showRefusal, type Task} from './steps';

const POSTS = ({rId}: {rId: string}) => `api/1.1/zv/boards/${rId}/posts`;
const POST = (params: PostKeys) => `${POSTS(params)}/${params.postId}`;
const COMMENT = (params: CommentKeys) => `${POST(params)}/comments/${params.cId}`;
const PAGE = ({offset, limit}: PageKeys) => `?offset=${offset}&limit=${limit}`;

function* createPost({
  payload,
  _params,
  goBack: leaves,
  onPostStatus,
}: Of<typeof discussionActions.createPost>): Task {
  if (leaves) yield call(goBack);
  try {
    const post = yield postOnce(POSTS(_params), payload, 'posts');
    if (post?.boardId) yield* keep(PostsDao.updatePosts, post.boardId, [post]);
    if (post) yield call(onPostStatus, 'success', post.boardId);
  } catch (failure) {
    yield call(onPostStatus, failure ? 'fail' : 'unanswered', undefined);
  }
  yield put(showLoader(false));
}

function* loadPosts(_params: Of<typeof discussionActions.getAllPosts>['_params'], loadMore: boolean): Task {
  const {data} = yield server.getPage(POSTS(_params) + PAGE(_params));
  const posts = present<PostObject>(data.posts);
  const moreAvailable = posts.length > 0 && data.moreAvailable;
  const place = {isNewest: !loadMore, hasOlder: Boolean(moreAvailable), askedAt: ageOf(data)};
  yield call(PostsDao.storePage, _params.rId, posts, place);
  return idsOf(posts);
}
const idsOf = (posts: PostObject[]) => posts.flatMap(({postId}) => postId ?? []);

function* getPosts({_params, onStored = nothing}: Of<typeof discussionActions.getAllPosts>): Task {
  const loadMore = Boolean(_params.offset);
  let ids: string[] | undefined;
  try {
    const page = loadPosts(_params, loadMore);
    ids = yield* loadMore ? page : loading(showLoader, page);
  } finally {
    yield call(onStored, ids);
  }
}

function* deletePost({_params, callBack}: Of<typeof discussionActions.deletePost>): Task {
  const response = yield* orGone(server.delete(POST(_params)));
  yield* keep(PostsDao.deletePost, _params.postId);
  yield* keep(BoardsDao.updateLastActivity, _params.rId); // which fails for a room without posts
  yield call(callBack, response);
}

function* getTrace({_params}: Of<typeof discussionActions.showPostTraceInfo>): Task {
  yield put({type: types.POST_TRACE_INFO_INITITAL});
  try {
    const {data} = yield server.get(`${POST(_params)}/trace`);
    yield put({type: types.POST_TRACE_INFO_SUCCESSFUL, payload: data});
  } catch (failure: any) {
    yield put({type: types.POST_TRACE_INFO_FAILURE, payload: failure?.message});
  }
}

function* reactPost({_params, payload}: Of<typeof discussionActions.reactPost>): Task {
  const {data} = yield server.put(`${POST(_params)}/actions`, payload);
  if (data.emotion) yield call(PostsDao.updatePostReactions, _params.postId, data.emotion);
}
function* reactComment({_params, payload}: Of<typeof discussionActions.reactComment>): Task {
  const {data} = yield server.put(`${COMMENT(_params)}/actions`, payload);
  if (data.emotion) yield call(PostsDao.updatePostReactions, _params.cId, data.emotion);
}

function* getComments({
  _params,
  onLoaded,
  onStored = nothing,
}: Of<typeof discussionActions.getComments>): Task {
  const {rId, postId, offset, limit} = _params;
  let ids: string[] | undefined;
  try {
    const {data} = yield server.getPage(`${POST(_params)}/comments${PAGE(_params)}`);
    const comments = present<PostObject>(data.comments);
    const hasOlder = data.moreAvailable ?? comments.length >= limit;
    const place = {isNewest: offset === 0, hasOlder, askedAt: ageOf(data), commentsOn: postId};
    yield call(PostsDao.storePage, rId, comments, place);
    ids = idsOf(comments);
  } catch {
    // Who asked hears that it failed.
  } finally {
    yield call(onLoaded, false);
    yield call(onStored, ids);
  }
}

function* resolveComment({_params, callBack}: Of<typeof discussionActions.resolveComment>): Task {
  try {
    const {data} = yield server.get(COMMENT(_params));
    if (data?.length) yield spawn(keep, PostsDao.updatePosts, _params.rId, data);
    yield call(callBack, data);
  } catch (failure) {
    yield call(callBack, failure);
  }
}

const postOf = ({_params}: Of<typeof discussionActions.reactPost>): string => _params.postId;
const commentOf = ({_params}: Of<typeof discussionActions.reactComment>): string => _params.cId;

export function* postsSaga(): Task {
  yield all([
    takeEvery(types.CREATE_POST, createPost),
    // Every page counts: nobody asks for it a second time.
    takeEvery(types.GET_POSTS, attempt(getPosts)),
    takeEvery(types.DELETE_POST, attempt(deletePost, showRefusal)),
    takeLatest(types.POST_TRACE_INFO, getTrace),
    takeEvery(types.GET_COMMENTS, getComments),
    takeEvery(types.RESOLVE_COMMENTS, resolveComment),
    takeLatestOfEach(types.REACT_POST, postOf, attempt(reactPost, showRefusal)),
    takeLatestOfEach(types.REACT_COMMENT, commentOf, attempt(reactComment, showRefusal)),
  ]);
}
