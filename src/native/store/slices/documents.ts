import {knowledgeActionTypes as types} from '../actions/documents';
import {profileActionTypes} from '../actions/profile';
import {createReducer, keepPayload, type AppAction} from '../reducer';
import {answersTo, type Answers} from '../unused/requests';

export type KnowledgeState = {
  documents?: any[];
  /** The comments of the document `boardId`, none of another; `total` is the count shown with it. */
  docComments?: {boardId?: string; posts?: any[]; total?: number};
  /** Its comments could not be loaded at the last try. */
  failedDocument?: string;
  /** The replies to the comment `postId`, none to another. */
  docCommentReply?: {boardId?: string; postId?: string; comments?: any[]};
};

export const knowledge = createReducer((): KnowledgeState => ({}), {
  [types.UPDATE_KNOWLEDGE]: keepPayload('documents'),
  [types.GET_DOC_COMMENTS_SUCCESSFUL]: keepPayload('docComments'),
  [types.GET_DOC_COMMENTS]: state => ({...state, failedDocument: undefined}),
  [types.GET_DOC_COMMENTS_FAILED]: keepPayload('failedDocument'),
  [types.GET_DOC_REPLY_SUCCESSFUL]: keepPayload('docCommentReply'),
  [types.RESOLVE_POST_SUCCESSFUL]: (
    state,
    {payload: {_id, status}}: {payload: {_id: string; status: string}},
  ) => {
    const {docComments} = state;
    if (!docComments?.posts?.some(post => post?.postId === _id)) return state;
    const posts = docComments.posts.map(post => (post?.postId === _id ? {...post, status} : post));
    return {...state, docComments: {...docComments, posts}};
  },
  [types.ADD_REPLY_SUCCESSFUL]: (state, {payload, postId}: {payload: {postId?: string}; postId: string}) => {
    const {docCommentReply: replies} = state;
    if (!replies?.comments || replies.postId !== postId) return state;
    // The event of it may have come first.
    const others = replies.comments.filter(reply => reply?.postId !== payload.postId);
    return {...state, docCommentReply: {...replies, comments: [...others, payload]}};
  },
});

/** `model` is the article being edited, as the server has it, with the changes since. */
export type EditorState = Answers<'editor'>;

const noArticle = (): EditorState => ({});
const change = ({model}: EditorState, {payload}: AppAction) => ({model: {...model, ...payload}});

export const editor = createReducer(noArticle, {
  ...answersTo('editor'),
  [profileActionTypes.REDUX_FLUSH]: noArticle,
  SAVE_DOCUMENT_SUCCESSFUL: change,
  UPDATE_DOCUMENT_SUCCESSFUL: change,
  UPDATE_COMPONENTS: ({model}, {components}) => ({model: {...model, components}}),
});
