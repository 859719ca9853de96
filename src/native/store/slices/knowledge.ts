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
});
