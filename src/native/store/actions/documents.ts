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

/** Identifies a comment on a document: `boardId` is the document's id, `postId` the comment's id. */
type Comment = {boardId: string; postId: string};

/** The body of a reply. A retry must have the same `clientId`, so that the reply isn't created twice. */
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
  /** Closes or reopens a comment. */
  resolvePost: (
    _params: Comment,
    payload: {classification: 'POSTS'; status: 'close' | 'reopen'},
    onEnd?: OnEnd,
  ) => ({type: types.KNOWLEDGE_RESOLVE_POST, _params, payload, onEnd}),
  /**
   * Call this when a post on this board has changed. If the board is a document whose comments are in the
   * store, they are reloaded.
   */
  commentsChanged: (boardId: string) => ({type: types.DOC_COMMENTS_CHANGED, boardId}),
};
