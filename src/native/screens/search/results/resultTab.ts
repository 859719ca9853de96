import type {ComponentType} from 'react';
import type {TabKey} from '../searchTabs';
import type {FoundBoard, FoundPerson, SearchHit, TableRow} from '../searchTypes';

/** The people and boards that the answers have named, by their ids. */
export interface Found {
  users: ReadonlyMap<string, FoundPerson>;
  boards: ReadonlyMap<string, FoundBoard>;
}

/** What a tap on a hit can lead to. */
export interface Openers {
  /** A room, a chat, a post or a comment. */
  onPressBoardItem: (hit: SearchHit) => void;
  /** A workspace, or what is shown in a web view; a board that isn't known yet by its id. */
  onPressWorkspace: (target?: SearchHit | FoundBoard, boardId?: string, row?: TableRow) => void;
  onLongPress: (hit: SearchHit) => void;
}

export interface RowProps {
  hit: SearchHit;
  found: Found;
  open: Openers;
}

/** How a tab of results differs from the others. */
export interface ResultTab {
  id: TabKey;
  Row: ComponentType<RowProps>;
  /** Shown above the hits. */
  Header?: ComponentType<{data?: readonly SearchHit[]}>;
  /** Pages by number have their hits in the results; pages by token have them in the bucket of the tab. */
  paging: 'number' | 'token';
  /** How near the end, in heights of the list, the next page is asked for. */
  endThreshold: number;
  /** The most it may be waiting for (see `WAITING`) and still search anew. */
  asksDuring: {selection: number; submission: number};
  /** Coming into view it searches only for a submitted text. */
  needsQuery?: boolean;
  /** Emptying the search box leaves the hits. */
  keepsClearedHits?: boolean;
  /** The first answer to a search stays, whatever else comes. */
  keepsFirstAnswer?: boolean;
  /** An answer without a list of hits changes nothing. */
  ignoresNoList?: boolean;
  /** The first page is held back so long, while the people in it are looked up. */
  showsAfterMs?: number;
  findPeople?: (hits: readonly SearchHit[]) => Promise<FoundPerson[]>;
}
