import logger from '@nozbe/watermelondb/utils/common/logger';
import {appGroupPath} from '@/platform/appGroup';
import {activeIndexes, activeMigrations, activeSchema} from './activeSchema';
import {LocalDatabase} from './adapter/LocalDatabase';
import {activeModelClasses} from './models';
import {Authorizations, Servers, Users, usersMigrations, usersSchema} from './users';

const fileName = (name: string) => `${appGroupPath.path}${name}.db`;

/** Opens a user's database: a new object with each call. */
export const getDatabase = (userId = '') =>
  new LocalDatabase({
    name: fileName(userId.replace(/^(\w+:)?\/\//, '').replace(/\//g, '.')),
    schema: activeSchema,
    migrations: activeMigrations,
    indexes: activeIndexes,
    modelClasses: activeModelClasses,
  });

export class DatabaseManager {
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
   * The current user's database; nothing before the first account is made current. Another account can
   * replace it at any time: an operation takes it once, at its start.
   */
  get active(): LocalDatabase {
    return this.databases.activeDB as LocalDatabase;
  }

  setActiveDB(userId?: string) {
    this.databases.activeDB = getDatabase(userId);
  }
}

export const databaseManager = new DatabaseManager();
logger.silence();
