import type {Model, TableSchema} from '@nozbe/watermelondb';
import {Activities, activitiesTable} from './Activities';
import {Badges, badgesTable} from './Badges';
import {BoardMembers, boardMembersTable} from './BoardMembers';
import {Boards, boardsTable} from './Boards';
import {Chunks, chunksTable} from './Chunks';
import {Components, componentsTable} from './Components';
import {Contacts, contactsTable} from './Contacts';
import {FileMetas, fileMetasTable} from './FileMetas';
import {Items, itemsTable} from './Items';
import {Members, membersTable} from './Members';
import {Messages, messagesTable} from './Messages';
import {Posts, postsTable} from './Posts';
import {Profiles, profilesTable} from './Profiles';
import {QueryItems, queryItemsTable} from './QueryItems';
import {UploadItem, uploadItemTable} from './UploadItem';
import {WorkHours, workHoursTable} from './WorkHours';
import {Workspaces, workspacesTable} from './Workspaces';
import {emptyClass, emptyTable} from './emptyTables';

const empty = (name: Parameters<typeof emptyTable>[0]): [TableSchema, typeof Model] => [
  emptyTable(name),
  emptyClass(name),
];

/** All tables of a user's database with their classes, in the order of the schema. */
const TABLES: [TableSchema, typeof Model][] = [
  empty('ReplyTos'),
  [messagesTable, Messages],
  empty('Reminders'),
  empty('Payloads'),
  empty('Reactions'),
  empty('LinkPreviews'),
  empty('Videos'),
  [contactsTable, Contacts],
  [componentsTable, Components],
  empty('ComponentThumbnails'),
  empty('ComponentDatas'),
  empty('EventInitiators'),
  empty('TemplateDatas'),
  [queryItemsTable, QueryItems],
  [badgesTable, Badges],
  empty('Settings'),
  empty('Notifications'),
  empty('Actions'),
  empty('Likes'),
  [postsTable, Posts],
  [boardsTable, Boards],
  [activitiesTable, Activities],
  [boardMembersTable, BoardMembers],
  [membersTable, Members],
  empty('Links'),
  [workspacesTable, Workspaces],
  empty('WSSettings'),
  empty('WSUserSettings'),
  empty('WSNotificationSettings'),
  empty('WSTeamChatSettings'),
  empty('WSCounters'),
  empty('AppControlPermissions'),
  [profilesTable, Profiles],
  empty('NPrefs'),
  empty('Onboardings'),
  [workHoursTable, WorkHours],
  empty('Logos'),
  empty('Emojis'),
  empty('Sizes'),
  [fileMetasTable, FileMetas],
  [uploadItemTable, UploadItem],
  [chunksTable, Chunks],
  empty('MessageUploadItems'),
  empty('PostUploadItems'),
  [itemsTable, Items],
];

export const activeTables = TABLES.map(([table]) => table);
export const activeModelClasses = TABLES.map(([, modelClass]) => modelClass);

export {
  Activities,
  Badges,
  BoardMembers,
  Boards,
  Chunks,
  Components,
  Contacts,
  FileMetas,
  Items,
  Members,
  Messages,
  Posts,
  Profiles,
  QueryItems,
  UploadItem,
  WorkHours,
  Workspaces,
};
