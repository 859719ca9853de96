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
