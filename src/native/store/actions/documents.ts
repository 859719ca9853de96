import {typesNamed, type OnEnd} from '../reducer';

export const knowledgeActionTypes = typesNamed(
  'GET_KNOWLEDGE_LIST',
  'UPDATE_KNOWLEDGE',
  'GET_DOC_COMMENTS',
  'GET_DOC_COMMENTS_SUCCESSFUL',
  'GET_DOC_COMMENTS_FAILED',
  'GET_DOC_COMMENT_REPLY',
  'GET_DOC_REPLY_SUCCESSFUL',
  'ADD_REPLY',
  'ADD_REPLY_SUCCESSFUL',
  'KNOWLEDGE_RESOLVE_POST',
  'RESOLVE_POST_SUCCESSFUL',
  'DOC_COMMENTS_CHANGED',
);
const types = knowledgeActionTypes;

/** A comment of a document: the document's board and the comment's `postId`. */
type Comment = {boardId: string; postId: string};

/** What is sent as a reply; the same `clientId` at every try. */
export interface DocReply {
  clientId: string;
  classification: 'POSTS';
  mentions: string[];
  hashTag: string[];
  linkPreviews: unknown[];
  components: {componentId: string; componentType: 'text'; componentBody: string}[];
}

export const knowledgeActions = {
  getDocumentsList: (payload?: unknown) => ({type: types.GET_KNOWLEDGE_LIST, payload}),
  getComments: (boardId: string) => ({type: types.GET_DOC_COMMENTS, _params: boardId}),
  getReplies: (_params: Comment, onEnd?: OnEnd) => ({type: types.GET_DOC_COMMENT_REPLY, _params, onEnd}),
  addReply: (_params: Comment, payload: DocReply, onEnd?: OnEnd) => ({
    type: types.ADD_REPLY,
    _params,
    payload,
    onEnd,
  }),
  /** Closes a comment, or opens it again. */
  resolvePost: (
    _params: Comment,
    payload: {classification: 'POSTS'; status: 'close' | 'reopen'},
    onEnd?: OnEnd,
  ) => ({type: types.KNOWLEDGE_RESOLVE_POST, _params, payload, onEnd}),
  /** Somebody has written or changed something on this board. */
  commentsChanged: (boardId: string) => ({type: types.DOC_COMMENTS_CHANGED, boardId}),
};
