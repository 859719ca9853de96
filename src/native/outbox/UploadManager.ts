import type {Boards, Messages, Posts} from '@/database';
import {nothing} from '@/lib/empty';
import {MessageUploader} from './MessageUploader';
import {PostUploader} from './PostUploader';
import type {Sender} from './Sender';

const callbacks = {onSuccess: nothing, onFailure: nothing};
const running = new WeakMap<Messages | Posts, {sender: Sender<any>; ended: Promise<void>}>();

/**
 * A second try at the same item beside the first would send it twice; what was edited since waits for what is
 * under way.
 */
function attempt(item: Messages | Posts, makeSender: () => Sender<any>) {
  const current = running.get(item);
  if (current && !current.sender.isOutdated()) return;
  // Made at once, also when it has to wait: it takes what the user has written now.
  const sender = makeSender();
  const ended = (current ? current.ended.then(() => sender.sendAction()) : sender.sendAction()).finally(
    () => {
      if (running.get(item)?.sender === sender) running.delete(item);
    },
  );
  running.set(item, {sender, ended});
}

/** Delivers what is stored to be sent. The stored state of each item tells how it went. */
export const UploadManager = {
  addMessage(message: Messages, board?: Boards): void {
    attempt(message, () => new MessageUploader({uploadItem: {message, board}, ...callbacks}));
  },

  addPost(post: Posts, board?: Boards): void {
    attempt(post, () => new PostUploader({uploadItem: {post, board}, ...callbacks}));
  },
};
