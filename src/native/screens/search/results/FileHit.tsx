import {MarkedText} from '../MarkedText';
import {ResultLocationPath} from '../ResultLocationPath';
import {RowBox} from './hitParts';
import type {RowProps} from './resultTab';

/** A result that is a board or an item in one. */
export function FileHit({hit, found, open}: RowProps) {
  const isBoard = hit.type === 'board';
  const boardId = (isBoard ? hit.id : hit.boardId) ?? '';
  const board = found.boards.get(boardId);
  return (
    <RowBox onPress={() => open.onPressWorkspace(board, boardId)}>
      {!!hit.nsId && (
        <ResultLocationPath
          id={isBoard ? hit.nsId : board?.wsId}
          subType={hit.subType || 'document'}
          boardName={board?.name}
        />
      )}
      <MarkedText numberOfLines={3}>{hit.title}</MarkedText>
    </RowBox>
  );
}
