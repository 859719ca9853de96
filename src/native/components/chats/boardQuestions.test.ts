import {ResourceState, type Boards} from '@/database';
import {deletionQuestion} from './boardQuestions';

const {SENT, DRAFT, DELETED} = ResourceState;

test.each([
  ['a one-to-one chat', 'directChat', SENT, true, 'chat “Mira” for both of you?'],
  ['a one-to-one chat that the server doesn’t know yet', 'directChat', DRAFT, true, 'chat “Mira”?'],
  ['a group that the user has left', 'groupChat', SENT, false, 'chat “Mira”?'],
  ['a room', 'discussion', SENT, true, 'discussion “Mira” for everybody?'],
  ['a room that the server has deleted', 'discussion', DELETED, false, 'discussion “Mira”?'],
])('the question before a deletion says who else loses %s', (_, type, boardState, isMember, end) => {
  const board = {type, boardState, isMember} as Boards;
  expect(deletionQuestion(board, 'Mira')).toBe(`Do you really want to delete the ${end}`);
});
