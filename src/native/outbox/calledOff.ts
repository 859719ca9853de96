import type {Messages, Posts} from '@/database';
import {isDeletedPost} from '@/database/operations';
import {isDeletedMessage} from '@/database/operations/messageRecords';

/**
 * Ends an attempt to send an item because the user has deleted it or added a file. It has a status, because
 * `retryInForeground` would otherwise take it for a lost connection.
 */
export const CALLED_OFF = {status: 0};

/** Whether the item was deleted, even if its record is still stored. */
export const isDeleted = (item: Messages | Posts) =>
  'postId' in item ? isDeletedPost(item) || item.syncStatus === 'deleted' : isDeletedMessage(item);
