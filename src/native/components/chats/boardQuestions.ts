import type {Boards} from '@/database';
import {isDeleted, isDraft} from '@/database/operations';
import {hasLeft} from '@/database/operations/boardTypes';
import {inSentence} from '@/lib/names';

/** The questions before the user deletes or leaves a chat or room. They contain its title. */

function named({type}: Boards, title: string) {
  const kind = type === 'discussion' ? 'discussion' : 'chat';
  return title ? `the ${kind} “${inSentence(title)}”` : `this ${kind}`; // a chat has no title until its people are known
}

/** Returns the end of the question before a deletion: who else loses the chat or room. */
function forWhom(board: Boards) {
  if (isDraft(board) || isDeleted(board) || hasLeft(board)) return '';
  return board.type === 'directChat' ? ' for both of you' : ' for everybody';
}

export const deletionQuestion = (board: Boards, title: string) =>
  `Do you really want to delete ${named(board, title)}${forWhom(board)}?`;
export const leavingQuestion = (board: Boards, title: string) =>
  `Do you really want to leave ${named(board, title)}?`;
