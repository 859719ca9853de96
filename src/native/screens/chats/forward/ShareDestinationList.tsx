import {useCallback} from 'react';
import type {Boards, Messages, QueryItems} from '@/database';
import {emptyArray} from '@/lib/empty';
import {navigate} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';
import type {Segment} from '../list/threadQuery';
import {DestinationPicker} from './DestinationPicker';
import {shareDestinations} from './destinationSources';

interface Props {
  /** How far the server's list is loaded, and which part of it shows. */
  queryItem?: QueryItems;
  segment?: Segment;
  /** The boards that the host knows of. With some, an empty list says that nothing matches. */
  threads?: readonly Boards[] | null;
  /** Sends to the board; tells whether it went out. */
  checkBoxSelected: (board: Boards) => Promise<boolean>;
  loadMoreBoards?: (offset: number) => void;
  /** A new chat is up to the host. */
  fromShare?: boolean;
  onNewClick?: () => void;
  /** What is being forwarded, and the type of the chat it stands in. */
  selectedMessage?: readonly Messages[];
  boardType?: string;
}

/** The chats and rooms that messages are forwarded to, or what other apps share is sent to. */
export function ShareDestinationList({
  queryItem,
  segment,
  threads,
  checkBoxSelected,
  loadMoreBoards,
  fromShare = false,
  onNewClick,
  selectedMessage = emptyArray,
  boardType,
}: Props) {
  const sourceOf = useCallback(
    (text: string) => shareDestinations(text, queryItem, segment),
    [queryItem, segment],
  );
  const createGroup = () => {
    if (fromShare && onNewClick) {
      onNewClick();
      return;
    }
    navigate(ROUTE_NAMES.ADD_PARTICIPANTS_FORWARD_POSTS, {
      post: selectedMessage,
      createGroupFrom: 'Messages_Flow',
      boardType,
    });
  };
  return (
    <DestinationPicker
      sourceOf={sourceOf}
      filter={queryItem}
      loadMoreBoards={loadMoreBoards}
      send={checkBoxSelected}
      onNewChat={createGroup}
      placeholder="Search people, chats & rooms"
      autoFocus
      tellsEmpty={!!threads?.length}
    />
  );
}
