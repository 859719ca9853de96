import {Q, type Database} from '@nozbe/watermelondb';
import {writtenText} from '@/lib/writtenText';
import {databaseManager} from '../databaseManager';
import type {Boards, Messages, Posts} from '../models';
import {tableNames} from '../tableNames';
import {UNSENT, fetchIn, groupBy} from './writing';

/** What was written in boards and threads that have gone, by the record ids of the board or post. */
const kept = new WeakMap<Database, Map<string, string>>();

/** What the user had written there and not sent when it went away: a screen that still shows the place lets them copy it. */
export const unsentIn = (placeId = '') => kept.get(databaseManager.active)?.get(placeId);

/** To be called before the items, or the board or post that they are in, are destroyed. */
export async function keepUnsent(place: Boards | Posts, items: (Messages | Posts)[]): Promise<void> {
  const unsent = items.filter(({messageState}) => UNSENT.includes(messageState));
  if (!unsent.length) return;
  const parts = await Promise.all(unsent.map(({components}) => components.fetch()));
  const places = kept.get(place.database) ?? new Map<string, string>();
  kept.set(place.database, places.set(place.id, parts.map(writtenText).filter(Boolean).join('\n')));
}

/** The same for the comments on posts. */
export async function keepUnsentComments(database: Database, posts: Posts[]): Promise<void> {
  const ids = posts.map(({postId}) => postId);
  const isUnsent = Q.where('messageState', Q.oneOf(UNSENT));
  const comments = groupBy(
    await fetchIn<Posts>(database, tableNames.Posts, 'parentId', ids, isUnsent),
    ({parentId}) => parentId,
  );
  for (const post of posts) await keepUnsent(post, comments.get(post.postId) ?? []);
}
