import {decode} from 'he';
import type {World} from './world';

export interface Push {
  userId: string;
  token: string;
  /** All of it texts, as push services have it. */
  data: {content: string; customdata: string};
}

/** Messages to the phones. No push service stands behind this server: who wants to see them looks here. */
export class PushOutbox {
  /** A phone belongs to whoever signed in on it last. */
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

/** Sends a person's phones what they would otherwise only see in the app. */
export function push(world: World, userId: string, title: string, html: string, about: object) {
  const {accountId} = world.organisation.person(userId);
  const accountInfo = {name: world.organisation.accounts.get(accountId)?.name};
  world.push.send(userId, {
    content: JSON.stringify({title, body: plain(html)}),
    customdata: JSON.stringify({buttons: [], accountInfo, ...about}),
  });
}
