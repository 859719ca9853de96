import type {Live} from './live';
import type {Organisation} from './organisation/organisation';
import type {Person} from './organisation/types';
import type {Views} from './organisation/views';
import type {PushOutbox} from './push';

/** What the routes work with. After a reset `organisation` is another one, so nobody keeps it. */
export interface World {
  organisation: Organisation;
  views: Views;
  live: Live;
  push: PushOutbox;
  /** A message or post whose client id is known already is answered with the stored one. */
  dedupe: boolean;
  /** Whether a sent message is answered with the message itself, instead of under `message`: servers do either. */
  answersBare: boolean;
  /** Whether the event that tells of a clearing stays among the messages that are left: servers do either. */
  keepsClearings: boolean;
  /** Called when somebody wrote, so that a colleague may answer. */
  wrote(entryId: string, author: Person): void;
}
