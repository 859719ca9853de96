import {seedChats} from './chats';
import {fixedId} from './ids';
import {Organisation} from './organisation';
import {colleagues, DEMO, HOME, personId, SECOND} from './people';
import {seedRooms} from './rooms';
import {seedScale} from './scale';
import {seedSchedule} from './schedule';

export {DEMO};

/** What to add to the usual demo data for performance measurements. */
export interface Scale {
  /** How many more group chats, each with `messagesPerBoard` messages. */
  boards?: number;
  messagesPerBoard?: number;
  /** How many messages in an additional chat named "Long history". */
  messages?: number;
  /** How many posts in an additional room named "Long story". */
  posts?: number;
}

const emoji = (unicode: string, category = 'objects') => ({type: 'emoji', val: {category, unicode}});

/** Creates the demo organisation. All its dates are relative to now. */
export function seed(scale: Scale = {}): Organisation {
  const organisation = new Organisation();
  const account = (id: string, name: string, unicode: string, color: string, type: 'public' | 'private') =>
    organisation.accounts.set(id, {id, name, logo: emoji(unicode), color, type, invited: new Set()});
  account(HOME, 'Northwind Studio', '1f9ed', '#4F7DF3', 'private');
  account(SECOND, 'Harbour Collective', '2693', '#1F9D78', 'private');
  account('acc-orchard', 'Orchard Community', '1f34e', '#C0392B', 'public');
  account('acc-summit', 'Summit Partners', '26f0', '#7A4E9C', 'private');
  organisation.accounts.get('acc-orchard')?.invited.add(DEMO.emailId);

  const elena = {
    id: 'u-elena',
    accountId: SECOND,
    fN: 'Elena',
    lN: 'Petrova',
    emailId: 'elena@example.com',
    jTitle: 'Harbour Master',
    color: '#1F9D78',
    icon: 'profile.png',
    look: 4,
  } as const;
  for (const person of [...colleagues, elena]) {
    organisation.addPerson(person);
    organisation.identities.set(person.emailId, {
      emailId: person.emailId,
      password: DEMO.password,
      firstName: person.fN,
      lastName: person.lN ?? '',
      specs: [],
    });
  }
  // Samuel belongs to two organisations, so that the app asks him to choose one at sign-in.
  const {id: _, accountId: __, ...samuel} = colleagues.find(person => person.id === personId('samuel'))!;
  organisation.addPerson({...samuel, id: 'u-samuel-harbour', accountId: SECOND, isDefaultAccount: false});

  seedWorkspaces(organisation);
  seedChats(organisation);
  seedRooms(organisation);
  for (const {readAt, createdOn} of organisation.entries.values()) {
    for (const reader of Object.keys(readAt)) readAt[reader] = Math.min(Date.now(), createdOn + 4 * 60_000);
  }
  seedSchedule(organisation);
  seedScale(organisation, scale);
  return organisation;
}

export const workspaceId = (name: string) => fixedId(`workspace ${name}`);

function seedWorkspaces(organisation: Organisation) {
  const day = 86400_000;
  const now = Date.now();
  const everybody = colleagues.map(person => person.id);
  for (const [id, name, ownerId, members] of [
    [HOME, 'Northwind Studio', personId('samuel'), everybody],
    [SECOND, 'Harbour Collective', 'u-elena', ['u-elena', 'u-samuel-harbour']],
    ['acc-orchard', 'Orchard Community', 'u-nobody', []],
    ['acc-summit', 'Summit Partners', 'u-nobody', []],
  ] as const) {
    const workspace = organisation.addWorkspace({
      id,
      accountId: id,
      name,
      ownerId,
      isAccount: true,
      logo: organisation.accounts.get(id)?.logo,
      createdOn: now - 400 * day,
    });
    for (const member of members) if (member !== ownerId) workspace.members.set(member, 'member');
  }

  const own = [
    [
      'Product',
      'Plans, research and what ships next',
      '1f680',
      '#4F7DF3',
      'demo',
      'mira amara yuki samuel priya',
    ],
    ['Design System', 'Colours, type and components', '1f3a8', '#E4572E', 'mira', 'demo yuki nora'],
    ['Customer Care', 'Everything our customers tell us', '1f4ac', '#1F9D78', 'layla', 'demo tomas ingrid'],
  ] as const;
  for (const [at, [name, description, unicode, color, owner, members]] of own.entries()) {
    const workspace = organisation.addWorkspace({
      id: workspaceId(name),
      accountId: HOME,
      name,
      description,
      color,
      type: at === 1 ? 'private' : 'open',
      logo: emoji(unicode),
      ownerId: personId(owner),
      createdOn: now - (200 - at * 40) * day,
    });
    for (const member of members.split(' ')) workspace.members.set(personId(member), 'member');
    if (at === 0) workspace.starredBy.add(personId('demo'));
  }

  // Workspaces that the demo user can browse and join, enough for several pages.
  const clubs =
    'Running Club,Book Corner,Green Office,Photography,Board Games,Lunch Roulette,Cycling,Chess,Ceramics,Language Tandem,' +
    'Data Guild,Security Guild,Frontend Guild,Mentoring,New Joiners,Parents,Music Room,Film Nights,Climbing,Volunteering,Gardening,Home Office';
  for (const [at, name] of clubs.split(',').entries()) {
    const owner = colleagues[1 + (at % (colleagues.length - 1))];
    const workspace = organisation.addWorkspace({
      id: workspaceId(name),
      accountId: HOME,
      name,
      description: `${name}: everyone is welcome`,
      color: owner.color,
      type: at % 3 === 0 ? 'public' : 'open',
      logo: emoji(['1f3c3', '1f4da', '1f331', '1f4f7', '1f3b2'][at % 5]),
      ownerId: owner.id,
      createdOn: now - (150 - at) * day,
    });
    if (name === 'Book Corner') workspace.members.set(personId('demo'), 'invited');
  }
}
