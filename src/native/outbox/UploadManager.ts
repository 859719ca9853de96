import type {Boards, Messages, Posts} from '@/database';
import {MessageUploader} from './MessageUploader';
import {PostUploader} from './PostUploader';
import type {Sender} from './Sender';

const running = new WeakMap<Messages | Posts, {sender: Sender<any>; ended: Promise<void>}>();

/**
 * A second try at the same item beside the first would send it twice; what was edited since waits for what is
 * under way. Resolves when the attempt has ended.
 */
function attempt(item: Messages | Posts, makeSender: () => Sender<any>): Promise<void> {
  const current = running.get(item);
  if (current && !current.sender.isOutdated()) return current.ended;
  // Made at once, also when it has to wait: it takes what the user has written now.
  const sender = makeSender();
  const ended = (current ? current.ended.then(() => sender.sendAction()) : sender.sendAction()).finally(
    () => {
      if (running.get(item)?.sender === sender) running.delete(item);
    },
  );
  running.set(item, {sender, ended});
  return ended;
}

/** Delivers what is stored to be sent. Nobody has to wait for it: the stored state of each item tells how it went. */
export const UploadManager = {
  addMessage: (message: Messages, board?: Boards) =>
    attempt(message, () => new MessageUploader(message, board)),
  addPost: (post: Posts) => attempt(post, () => new PostUploader(post)),
};
