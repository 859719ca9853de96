import type {Boards, Messages, Posts} from '@/database';
import {nothing} from '@/lib/empty';
import {MessageUploader} from './MessageUploader';
import {PostUploader} from './PostUploader';

const callbacks = {onSuccess: nothing, onFailure: nothing};
const running = new WeakMap<Messages | Posts, Promise<void>>();

/** A second try at the same item beside the first would send it twice; an edit waits for what is under way. */
function attempt(item: Messages | Posts, send: () => Promise<void>) {
  const current = running.get(item);
  if (current && !item.isEdited) return;
  const mine = (current ? current.then(send) : send()).finally(() => {
    if (running.get(item) === mine) running.delete(item);
  });
  running.set(item, mine);
}

/** Delivers what is stored to be sent. The stored state of each item tells how it went. */
export const UploadManager = {
  addMessage(message: Messages, board?: Boards): void {
    attempt(message, () => new MessageUploader({uploadItem: {message, board}, ...callbacks}).sendAction());
  },

  addPost(post: Posts, board?: Boards): void {
    attempt(post, () => new PostUploader({uploadItem: {post, board}, ...callbacks}).sendAction());
  },
};
