import {Q} from '@nozbe/watermelondb';
import {databaseManager, tableNames, type Contacts} from '@/database';
import {LiveSearchPanel} from '../LiveSearchPanel';
import {DriveHit} from './DriveHit';
import {FaqHit} from './FaqHit';
import {FileHit} from './FileHit';
import {MailHit} from './MailHit';
import {MeetingHit} from './MeetingHit';
import {MessageHit} from './MessageHit';
import type {ResultTab} from './resultTab';
import {TaskHit} from './TaskHit';
import {WAITING} from './ResultsTab';
import {WorkspaceHit} from './WorkspaceHit';

const {nothing, nextPage, firstPage} = WAITING;
const whenIdle = {selection: nothing, submission: nothing};

/** The result tabs, in the order shown. */
export const RESULT_TABS: readonly ResultTab[] = [
  {
    id: 'workspace',
    Row: WorkspaceHit,
    Header: LiveSearchPanel,
    paging: 'number',
    endThreshold: 0.7,
    asksDuring: whenIdle,
    needsQuery: true,
    keepsFirstAnswer: true,
  },
  {
    id: 'task',
    Row: TaskHit,
    paging: 'number',
    endThreshold: 0.7,
    asksDuring: {selection: nothing, submission: nextPage},
    ignoresNoList: true,
    showsAfterMs: 500,
    findPeople: hits => {
      const ids = [...new Set(hits.flatMap(({to}) => (Array.isArray(to) ? to.map(String) : [])))];
      const contacts = databaseManager.active.get<Contacts>(tableNames.Contacts);
      return contacts.query(Q.where('id', Q.oneOf(ids))).fetch();
    },
  },
  {id: 'message', Row: MessageHit, paging: 'number', endThreshold: 0.7, asksDuring: whenIdle},
  {
    id: 'meeting',
    Row: MeetingHit,
    paging: 'token',
    endThreshold: 0.1,
    asksDuring: {selection: firstPage, submission: firstPage},
  },
  {
    id: 'drive',
    Row: DriveHit,
    paging: 'token',
    endThreshold: 0.1,
    asksDuring: {selection: firstPage, submission: firstPage},
  },
  {
    id: 'email',
    Row: MailHit,
    paging: 'token',
    endThreshold: 0.1,
    asksDuring: {selection: nothing, submission: firstPage},
    keepsClearedHits: true,
  },
  {id: 'faq', Row: FaqHit, paging: 'number', endThreshold: 0.1, asksDuring: whenIdle},
  {id: 'file', Row: FileHit, paging: 'number', endThreshold: 0.1, asksDuring: whenIdle},
];
