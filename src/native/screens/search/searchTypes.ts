import type {Logo, ParentObject} from '@/database';
import {recordsOf} from '@/lib/fromOthers';
import type {CalendarEvent} from '@/lib/meetings';
import type {NamedPerson} from '@/lib/names';

/** Something that a search found. Which fields it has depends on its kind; `title` and `content` are HTML. */
export interface SearchHit {
  id?: string;
  /** Another id of a workspace or task. */
  contentId?: string;
  type?: string;
  subType?: string;
  title?: string;
  name?: string;
  content?: string;
  /** The workspace of a board. */
  nsId?: string;
  /** The workspace of table rows. */
  wsId?: string;
  boardId?: string;
  /** The board of table rows. */
  bId?: string;
  tableId?: string;
  /** The post of a comment. */
  parentId?: string;
  messageId?: string;
  from?: string;
  cOn?: number;
  files?: string[];
  meta?: {
    isObc?: boolean;
    poc?: ParentObject;
    logo?: Logo;
    boardCount?: number;
    memberCount?: number;
  };
  rows?: TableRow[];
  columns?: {id: string; name?: string}[];
  primaryColumn?: string;
  payload?: any;
  [field: string]: any;
}

export interface TableRow {
  id?: string;
  status?: string;
  [column: string]: unknown;
}

/** The meetings among the hits are whole, as in the calendar. */
export type MeetingHit = SearchHit & CalendarEvent & {color?: string};

export interface FoundPerson extends NamedPerson {
  color?: string;
  icon?: string;
}

export interface FoundBoard {
  id: string;
  type?: string;
  name?: string;
  wsId?: string;
  payload?: {tables?: {id: string; name?: string}[]; [field: string]: any};
  recentMembers?: FoundPerson[];
}

/** How much was found for one tab. The tabs that page by token have their hits here as well. */
export interface TabFacetBucket {
  key: string;
  doc_count?: number;
  data?: SearchHit[];
  hasMore?: boolean;
  nextPageToken?: string;
}

/** What the search service answers. Any part may be missing. */
export interface SearchResponse {
  template?: {
    results?: {
      data?: SearchHit[];
      /** Over all pages. */
      doc_count?: number;
      /** Workspaces and boards that fit. */
      meta?: {data?: SearchHit[]};
      contacts?: {data?: SearchHit[]};
    };
    tabFacet?: {buckets?: TabFacetBucket[]};
    users?: FoundPerson[];
    boards?: FoundBoard[];
  };
}

const TEXTS = ['id', 'contentId', 'type', 'subType', 'title', 'name', 'content', 'boardId', 'from'] as const;

/** The entries of a list of hits that can be shown; their texts are texts. */
export const readHits = (received: unknown): SearchHit[] => recordsOf<SearchHit>(received, TEXTS);
