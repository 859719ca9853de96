import {answersTo, type Answers} from '../contract/requests';
import {createReducer} from '../reducer';

export const messageBoards = createReducer((): Answers<'messageBoards'> => ({}), answersTo('messageBoards'));
