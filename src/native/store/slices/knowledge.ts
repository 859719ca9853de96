import {accountStore} from '@/database';
import {knowledgeActionTypes as types} from '../actions/knowledge';
import {createReducer, keepPayload} from '../reducer';

export type KnowledgeState = {
  documents?: any[];
  /** The comments of the document `boardId`, none of another; `total` is the count shown with it. */
  docComments?: {boardId?: string; posts?: any[]; total?: number};
  docCommentReply?: {comments?: any[]};
};

export const knowledge = createReducer<KnowledgeState>(() => ({}), {
  [types.UPDATE_KNOWLEDGE]: keepPayload('documents'),
  [types.GET_DOC_COMMENTS_SUCCESSFUL]: keepPayload('docComments'),
  [types.GET_DOC_REPLY_SUCCESSFUL]: keepPayload('docCommentReply'),
  [types.RESOLVE_POST_SUCCESSFUL]: (state, {payload: {_id, status}}) => {
    const {docComments} = state;
    if (!docComments?.posts?.some(({postId}) => postId === _id)) return state;
    const posts = docComments.posts.map(post => (post.postId === _id ? {...post, status} : post));
    return {...state, docComments: {...docComments, posts}};
  },
  [types.ADD_REPLY_SUCCESSFUL]: (state, {payload}) => {
    const {docCommentReply} = state;
    if (!docCommentReply?.comments) return state;
    const reply = {...payload, author: currentUser() ?? payload.author};
    return {...state, docCommentReply: {...docCommentReply, comments: [...docCommentReply.comments, reply]}};
  },
});

const currentUser = () => (accountStore.getUserId() ? accountStore.getUser() : undefined);
