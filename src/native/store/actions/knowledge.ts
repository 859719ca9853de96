import {typesNamed} from '../reducer';

export const knowledgeActionTypes = typesNamed(
  'GET_KNOWLEDGE_LIST',
  'UPDATE_KNOWLEDGE',
  'GET_DOC_COMMENTS',
  'GET_DOC_COMMENTS_SUCCESSFUL',
  'GET_DOC_COMMENT_REPLY',
  'GET_DOC_REPLY_SUCCESSFUL',
);
const types = knowledgeActionTypes;

/** A comment of a document: the document's board and the comment's `postId`. */
type Comment = {boardId: string; postId: string};

export const knowledgeActions = {
  getDocumentsList: (payload?: any) => ({type: types.GET_KNOWLEDGE_LIST, payload}),
  getComments: (boardId: string) => ({type: types.GET_DOC_COMMENTS, _params: boardId}),
  getReplies: (_params: Comment, onFailure?: () => void) => ({
    type: types.GET_DOC_COMMENT_REPLY,
    _params,
    ...(onFailure && {onFailure}),
  }),
};
