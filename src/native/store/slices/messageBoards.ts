import {answersTo, type Answers} from '../unused/requests';
import {createReducer} from '../reducer';

export const messageBoards = createReducer((): Answers<'messageBoards'> => ({}), answersTo('messageBoards'));
