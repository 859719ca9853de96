import {editorActionTypes as types} from '../actions/editor';
import {profileActionTypes} from '../actions/profile';
import {createReducer, keepPayload, type AppAction} from '../reducer';

export type EditorState = {
  /** The document being edited, as the server returned it, with the changes since. */
  model?: any;
};

const initial = (): EditorState => ({});
const merge = (state: EditorState, {payload}: AppAction) => ({
  ...state,
  model: {...state.model, ...payload},
});

export const editor = createReducer(initial, {
  [profileActionTypes.REDUX_FLUSH]: initial,
  [types.GET_DOCUMENT_SUCCESSFUL]: keepPayload('model'),
  [types.SAVE_DOCUMENT_SUCCESSFUL]: merge,
  [types.UPDATE_DOCUMENT_SUCCESSFUL]: merge,
  [types.UPDATE_COMPONENTS]: (state, {components}) => ({...state, model: {...state.model, components}}),
});
