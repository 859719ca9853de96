import {appSchema} from '@nozbe/watermelondb';
import {addColumns, schemaMigrations} from '@nozbe/watermelondb/Schema/migrations';
import {activeTables} from './models';
import {tableNames} from './tableNames';

/** The database of a user's boards, messages and everything else that is theirs. */
export const activeSchema = appSchema({version: 2, tables: activeTables});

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
];
