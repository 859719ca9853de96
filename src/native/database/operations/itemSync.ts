import {Q} from '@nozbe/watermelondb';
import {databaseManager} from '../databaseManager';
import {logFailure} from '../logFailure';
import type {Items} from '../models';
import {tableNames} from '../tableNames';
import {BoardsDao} from './boards';
import {prepareDestroy} from './prepare';
import {writeBatch} from './writing';
import {MessagesDao} from './messages';
import {PostsDao} from './posts';

/**
 * Stores the boards, messages and posts that wait in the table `Items`. After a failure, they stay there for
 * the next run.
 */
export async function itemSync(): Promise<boolean> {
  const database = databaseManager.active;
  try {
    const items = await database.get<Items>(tableNames.Items).query(Q.where('sync', false)).fetch();
    if (!items.length) return false;
    const bodies = (type: string) =>
      items.filter(item => item.type === type && item.body).map(({body}) => body);

    await BoardsDao.updateBoards({boards: bodies('b')}, null, database)();
    await MessagesDao.updateMessages({messages: bodies('m'), sync: true}, database)();
    await PostsDao.upsertPosts(bodies('p'), database)();
    await writeBatch(database, () => items.map(prepareDestroy));
    return true;
  } catch (failure) {
    logFailure('applying waiting items')(failure);
    return false;
  }
}
