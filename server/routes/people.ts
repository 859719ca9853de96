import {badRequest} from '../http/errors';
import {RawAnswer, type Call, type Router} from '../http/router';
import {tellSelf} from '../events';
import {portrait} from '../media/portrait';
import {isWorkspaceMember} from '../organisation/organisation';
import type {Person} from '../organisation/types';
import type {World} from '../world';
import {page} from './input';

/** Contacts, the user's own profile, notifications and push subscriptions. */
export function peopleRoutes(on: Router, world: World) {
  const U = '/api/1.1/zv/users/:userId';
  const org = () => world.organisation;

  const profile = (person: Person) => {
    const {pictureFileId, look, dndTill, workHours, isDefaultAccount, ...shown} = person;
    const offset = new Intl.DateTimeFormat('en', {timeZone: person.workTimeZone, timeZoneName: 'longOffset'})
      .formatToParts(new Date())
      .find(part => part.type === 'timeZoneName')?.value;
    return {
      ...shown,
      workTimeZoneCity: person.workTimeZone.split('/').at(-1)?.replace(/_/g, ' '),
      workTimeZoneOffset: offset?.replace('GMT', '') || '+00:00',
      zvIdentity: person.emailId,
      nPrefs: {dndTill},
      usageLimits: {},
      workHours,
    };
  };
  on.get(`${U}/profile`, ({me}) => profile(me));
  on.put(`${U}/profile`, ({me, body}) => {
    if (body.nPrefs) {
      if (typeof body.nPrefs.dndTill !== 'number') throw badRequest('dndTill is required.');
      me.dndTill = body.nPrefs.dndTill;
    }
    if (body.workTimeZone !== undefined) {
      try {
        new Intl.DateTimeFormat('en', {timeZone: body.workTimeZone});
      } catch {
        throw badRequest('This time zone is unknown.');
      }
      me.workTimeZone = body.workTimeZone;
    }
    if (body.icon !== undefined) {
      if (!['profile.png', 'no-avatar'].includes(body.icon)) throw badRequest('This picture is unknown.');
      me.icon = body.icon;
      if (body.icon === 'no-avatar') me.pictureFileId = undefined;
    }
    world.live.profileChanged(me.id);
    return profile(me);
  });

  on.open.get('/api/1.1/getMediaStream/profilePictures/:personId/d_64x64_profile.png', ({params}) => {
    const person = org().person(params.personId);
    const file = org().files.get(person.pictureFileId ?? '');
    const caching = {'Cache-Control': 'public, max-age=300'};
    return file
      ? new RawAnswer(file.type, file.read(), caching)
      : new RawAnswer('image/png', portrait(person.look), caching);
  });

  // Finding people

  const search = ({me, query}: Call) => {
    const words = (query.get('q') ?? '').toLowerCase().split(/\s+/).filter(Boolean);
    return org()
      .colleagues(me)
      .filter(person => {
        const text = `${person.fN} ${person.lN} ${person.emailId}`.toLowerCase();
        return words.every(word => text.includes(word));
      })
      .map(world.views.contact);
  };
  on.get(`${U}/entities/contacts`, search);
  on.get(`${U}/search/contacts`, search);

  /** The members of the user's small chats and rooms, those with the latest activity first. */
  function recent(me: Person): Person[] {
    const boards = [...org().boards.values()].filter(({members}) => members.has(me.id) && members.size < 8);
    const ids = boards
      .sort((one, other) => other.sortTime - one.sortTime)
      .slice(0, 30)
      .flatMap(board => [...board.members.keys()]);
    return [...new Set(ids)]
      .filter(id => id !== me.id)
      .slice(0, 12)
      .map(id => org().person(id));
  }
  on.get(`${U}/contacts/recent`, ({me}) => ({contacts: recent(me).map(world.views.contact)}));
  on.get(`${U}/contacts/favourites`, ({me}) => ({contacts: recent(me).slice(0, 3).map(world.views.contact)}));
  on.get(`${U}/activity`, ({me}) => ({
    recents: {
      workspaces: [...org().workspaces.values()].filter(ws => isWorkspaceMember(ws, me.id)).map(ws => ws.id),
      contacts: recent(me).map(world.views.contact),
    },
  }));
  on.post('/api/_resolve/user', ({me, body}) => {
    const wanted = String(body.id ?? body.userId ?? body.emailId ?? '');
    const person = org()
      .colleagues(me)
      .find(({id, emailId}) => id === wanted || emailId === wanted);
    return person ? world.views.contact(person) : world.views.person(org().colleague(me, wanted).id);
  });

  // Notifications

  on.get(`${U}/notifications`, ({me, query}) => {
    const entity = query.get('entity');
    const {limit} = page(query, 20);
    const offset = Number(query.get('offSet')) || 0;
    const all = org()
      .notices.filter(notice => notice.userId === me.id)
      .filter(notice => !entity || (entity === 'priority' ? notice.priority : notice.entity === entity))
      .sort((one, other) => other.cOn - one.cOn);
    return {
      notifications: all.slice(offset, offset + limit).map(world.views.notice),
      hasMore: all.length > offset + limit,
      bell: {bell: org().bellOf(me.id)},
    };
  });
  on.put(`${U}/notifications`, ({me, body}) => {
    const {viewedTill, readTill, read} = body;
    const own = org().notices.filter(notice => notice.userId === me.id);
    const named = own.find(notice => notice.id === (viewedTill ?? readTill ?? read));
    if (!named) throw badRequest('This notification does not exist.');
    if (read) named.isRead = true;
    else {
      for (const notice of own) {
        if (notice.cOn > named.cOn) continue;
        if (viewedTill) notice.viewedAt ??= Date.now();
        else notice.isRead = true;
      }
    }
    tellSelf(world, me.id, {t: 'notice', payload: {}});
    return {SUCCESS: true};
  });

  const P = '/api/1.1/users/:userId/notifications/push/subscribe';
  on.post(P, ({me, body}) => {
    if (typeof body.sToken !== 'string' || !['iphone', 'android'].includes(body.osType)) {
      throw badRequest('sToken and osType are required.');
    }
    world.push.subscribe(body.sToken, me.id);
    return {status: 'subscribed'};
  });
  on.delete(P, ({me}) => {
    world.push.unsubscribe(me.id);
    return {status: 'unsubscribed'};
  });

  on.post('/api/1.1/presence/start', ({me}) => ({sToken: world.live.admit(me.id)}));
}
