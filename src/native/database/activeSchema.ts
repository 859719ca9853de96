import {appSchema} from '@nozbe/watermelondb';
import {addColumns, schemaMigrations, unsafeExecuteSql} from '@nozbe/watermelondb/Schema/migrations';
import {activeTables} from './models';
import {ResourceState, tableNames} from './tableNames';

/** The database of a user's boards, messages and everything else that is theirs. */
export const activeSchema = appSchema({version: 5, tables: activeTables});

/** Under this key stands whether a first sync has filled the copy, and with this value that nothing of it is to come. */
export const FILLED = 'isFilled';
export const WHOLE = 'whole';

const {SENDING, DRAFT, FAILED, DELETED} = ResourceState;
/** Of messages and posts that exist on this phone alone, or in this form. */
export const UNSENT_STATES = [SENDING, DRAFT, FAILED];
const ofSent = `where "messageState" not in (${UNSENT_STATES.join()})`;

/** Drafts are kept under record ids, and what others have made comes back under its server id. */
const draftsUnderServerIds = `
  with "servers" as (
    select "id", "_id" as "serverId" from "Boards" union all select "id", "postId" from "Posts"
  ), "drafts" as (
    select json_extract("value", '$.id') as "id", json_extract("value", '$.text') as "text"
    from json_each((select "value" from "local_storage" where "key" is 'drafts'))
  )
  update "local_storage" set "value" = (
    select json_group_array(json_object('id', "id", 'text', "text")) from (
      select "id", "text" from "drafts" union
      select "serverId", "text" from "drafts" join "servers" using ("id") where "serverId" is not ''
    )
  ) where "key" is 'drafts';`;

/**
 * Whether all chats had come was not noted. They came in one write: many that are older than what the list has loaded
 * tell it. Where only few do, little is loaded again.
 */
const noteWhole = `
  update "local_storage" set "value" = '"${WHOLE}"' where "key" is '${FILLED}' and 100 < (
    select count(*) from "Boards" where "type" in ('directChat', 'groupChat') and "sortTime" < (
      select "lastBoardSortTime" from "QueryItems" where "id" is 'chats'
    )
  );`;

const idsOf = (table: string) => `(select "id" from "${table}")`;
/** Rows that belong to rows of other tables, by the columns that tie them to these. */
export const TIES: [table: string, ties: Record<string, string[]>][] = [
  ['BoardMembers', {Boards: ['owner', 'creator', 'member', 'recent_member'].map(who => `${who}_board_id`)}],
  ['Activities', {Boards: ['board_id']}],
  [
    'Members',
    {
      Messages: ['member_message_id', 'author_message_id', 'from_message_id'],
      Posts: ['rcm_post_id', 'author_post_id', 'from_post_id'],
      Workspaces: ['ws_createdBy_id', 'owner_ws_id'],
    },
  ],
  ['Components', {Messages: ['message_id'], Posts: ['post_id']}],
];
/** Without those that belong to nothing that is stored. */
const withoutOrphans = TIES.map(([table, ties]) => {
  const isFree = Object.entries(ties).flatMap(([owner, columns]) =>
    columns.map(column => `"${column}" not in ${idsOf(owner)}`),
  );
  return `delete from "${table}" where ${isFree.join(' and ')};`;
}).join(' ');

export const activeMigrations = schemaMigrations({
  migrations: [
    {
      toVersion: 2,
      steps: [
        addColumns({
          table: tableNames.Messages,
          columns: [{name: 'allRead', type: 'boolean', isOptional: true}],
        }),
      ],
    },
    {
      // Rows were once found by ids that other people's apps had made. The next sync brings all but the unsent anew.
      toVersion: 3,
      steps: [
        ...[tableNames.Boards, tableNames.Posts].map(table =>
          addColumns({table, columns: [{name: 'stretches', type: 'string'}]}),
        ),
        unsafeExecuteSql(draftsUnderServerIds),
        unsafeExecuteSql(`delete from "Messages" ${ofSent}; delete from "Posts" ${ofSent};`),
        unsafeExecuteSql(
          'delete from "Boards" where "id" not in (select "board_id" from "Messages" union select "board_id" from "Posts");',
        ),
        unsafeExecuteSql(withoutOrphans),
      ],
    },
    {
      // It may have said that nothing is missing where something was: what is read is asked for anew.
      toVersion: 4,
      steps: [
        unsafeExecuteSql(
          `update "Boards" set "stretches" = '' where "boardState" is not ${DELETED};
            update "Posts" set "stretches" = '' where "messageState" is not ${DELETED};`,
        ),
      ],
    },
    {toVersion: 5, steps: [unsafeExecuteSql(noteWhole)]},
  ],
});

/** For the queries behind the screens: beside the columns' own indexes, which serve look-ups of single records. */
export const activeIndexes = [
  '"Messages" ("board_id", "sentOn")',
  '"Posts" ("board_id", "deliveredOn")',
  '"Posts" ("parentId")',
  '"Boards" ("sortTime")',
  '"BoardMembers" ("member_board_id")',
  '"BoardMembers" ("recent_member_board_id")',
  '"Members" ("member_message_id")',
  '"Members" ("rcm_post_id")',
  '"Components" ("message_id")',
  '"Components" ("post_id")',
  // The few that are being sent, which every start looks for.
  '"Messages" ("messageState") where "messageState" is 1',
  '"Posts" ("messageState") where "messageState" is 1',
  // What an open board shows below everything else.
  '"Messages" ("board_id", "messageState") where "messageState" in (1, 5)',
  '"Posts" ("board_id", "messageState") where "messageState" in (1, 5)',
];
