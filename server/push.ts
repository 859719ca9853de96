import {decode} from '../src/native/lib/htmlEntities';
import type {World} from './world';

export interface Push {
  userId: string;
  token: string;
  /** Both values are JSON, because push services only transport strings. */
  data: {content: string; customdata: string};
}

/** Push messages to phones. This server has no push service, so tests read the messages from `sent`. */
export class PushOutbox {
  /** Push tokens of phones, each with the id of the user who signed in last on that phone. */
  private devices = new Map<string, string>();
  readonly sent: Push[] = [];

  subscribe(token: string, userId: string) {
    this.devices.set(token, userId);
  }
  unsubscribe(userId: string) {
    for (const [token, owner] of this.devices) if (owner === userId) this.devices.delete(token);
  }
  send(userId: string, data: Push['data']) {
    for (const [token, owner] of this.devices) if (owner === userId) this.sent.push({userId, token, data});
  }
}

const plain = (html: string) => decode(html.replace(/<[^<>]*>/g, ''));

/** Sends a push message to all phones of a user. */
export function push(world: World, userId: string, title: string, html: string, about: object) {
  const {accountId} = world.organisation.person(userId);
  const accountInfo = {name: world.organisation.accounts.get(accountId)?.name};
  world.push.send(userId, {
    content: JSON.stringify({title, body: plain(html)}),
    customdata: JSON.stringify({buttons: [], accountInfo, ...about}),
  });
}
