import logger from '@nozbe/watermelondb/utils/common/logger';
import {appGroupPath} from '@/platform/appGroup';
import {activeIndexes, activeMigrations, activeSchema} from './activeSchema';
import {LocalDatabase} from './adapter/LocalDatabase';
import {logFailure} from './logFailure';
import {activeModelClasses} from './models';
import {unsentRows} from './unsentRows';
import {Authorizations, Servers, Users, usersMigrations, usersSchema} from './users';

const fileName = (name: string) => `${appGroupPath.path}${name}.db`;

/** Opens a user's database. Each call creates a new database object. */
export const getDatabase = (userId = '') =>
  new LocalDatabase({
    name: fileName(userId.replace(/^(\w+:)?\/\//, '').replace(/\//g, '.')),
    schema: activeSchema,
    migrations: activeMigrations,
    indexes: activeIndexes,
    rowsToSave: unsentRows,
    modelClasses: activeModelClasses,
  });

export class DatabaseManager {
  /** The id of the user whose database is active, even after their session has ended. */
  activeUserId?: string;
  private readonly databases: {usersDB: LocalDatabase; activeDB?: LocalDatabase} = {
    usersDB: new LocalDatabase({
      name: fileName('default'),
      schema: usersSchema,
      migrations: usersMigrations,
      modelClasses: [Authorizations, Servers, Users],
    }),
  };

  get users(): LocalDatabase {
    return this.databases.usersDB;
  }

  /**
   * The current user's database. Undefined before the first account is made current. Another account can
   * replace it at any time, so an operation must read it only once, at its start.
   */
  get active(): LocalDatabase {
    return this.databases.activeDB as LocalDatabase;
  }

  /**
   * Makes a user's database active. If it replaces another user's database, that one is emptied, because a
   * phone stores the data of one user only.
   */
  setActiveDB(userId?: string) {
    const {activeDB: before} = this.databases;
    const database = getDatabase(userId);
    this.databases.activeDB = database;
    this.activeUserId = userId;
    if (before && before.adapter.dbName !== database.adapter.dbName) {
      before.abandon().catch(logFailure('emptying a database'));
    }
  }
}

export const databaseManager = new DatabaseManager();
logger.silence();
