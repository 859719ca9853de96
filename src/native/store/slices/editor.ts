import {profileActionTypes} from '../actions/profile';
import {answersTo, type Answers} from '../unused/requests';
import {createReducer, type AppAction} from '../reducer';

/** `model` is the article being edited, as the server has it, with the changes since. */
export type EditorState = Answers<'editor'>;

const initial = (): EditorState => ({});
const change = ({model}: EditorState, {payload}: AppAction) => ({model: {...model, ...payload}});

export const editor = createReducer(initial, {
  ...answersTo('editor'),
  [profileActionTypes.REDUX_FLUSH]: initial,
  SAVE_DOCUMENT_SUCCESSFUL: change,
  UPDATE_DOCUMENT_SUCCESSFUL: change,
  UPDATE_COMPONENTS: ({model}, {components}) => ({model: {...model, components}}),
});
