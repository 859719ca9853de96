import {addDays} from 'date-fns/addDays';
import {fixedId, localUrl} from './ids';
import type {Organisation} from './organisation';
import {colleagues, HOME, personId} from './people';
import type {Attendee, Meeting} from './types';

const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;

export const meetingRooms = [
  ['Aurora', 8],
  ['Borealis', 4],
  ['Cirrus', 12],
  ['Delta', 6],
  ['Ember', 2],
  ['Fjord', 20],
  ['Glacier', 6],
].map(([name, seats]) => ({
  id: `room-${String(name).toLowerCase()}`,
  email: `${String(name).toLowerCase()}@rooms.example.com`,
  name: `${name} (${seats} seats)`,
}));

export function seedSchedule(organisation: Organisation) {
  const now = Date.now();
  /** Returns the time `days` from today at `hour` o'clock. 9.5 is half past nine. */
  const at = (days: number, hour: number) => addDays(now, days).setHours(0, hour * 60, 0, 0);
  const address = (name: string) => `${name}@example.com`;

  const guests = (names: string, answers: Attendee['status'][] = []): Attendee[] =>
    names.split(' ').map((name, at) => {
      const person = colleagues.find(({id}) => id === personId(name));
      return {
        emailId: address(name),
        name: `${person?.fN} ${person?.lN}`,
        status: answers[at] ?? (at === 0 ? 'accepted' : 'needsAction'),
      };
    });
  const meeting = (
    title: string,
    start: number,
    minutes: number,
    attendees: Attendee[],
    more: Partial<Meeting> = {},
  ) => {
    const id = `e${fixedId(`meeting ${title}`)}`;
    organisation.meetings.set(id, {
      id,
      title,
      description: '',
      start,
      end: start + minutes * MINUTE,
      isAllDay: false,
      organizer: attendees[0].emailId,
      attendees,
      rooms: [],
      attachments: [],
      ...more,
    });
  };
  const online = (name: string) => ({meetingUrl: localUrl(`pages/meeting?name=${name}`)});

  meeting(
    'Stand-up',
    at(0, 9.5),
    15,
    guests('samuel demo amara yuki priya', ['accepted', 'accepted', 'accepted']),
    {
      ...online('stand-up'),
      recurrence: {frequency: 'daily', byday: null},
    },
  );
  meeting(
    'Launch review',
    at(0, 12),
    60,
    guests('demo mira amara samuel nora', ['accepted', 'accepted', 'tentative']),
    {
      description: '<p>Go through the list, <b>decide</b>, celebrate a little.</p>',
      rooms: [meetingRooms[0]],
      attachments: ['Checklist.pdf', 'Press texts.docx', 'Figures.xlsx'].map(file => ({
        title: file,
        name: file,
        fileUrl: localUrl(`pages/file?name=${encodeURIComponent(file)}`),
        mimeType: '',
      })),
      ...online('launch-review'),
    },
  );
  meeting('Design critique', at(0, 14), 45, guests('mira demo yuki'), {
    location: 'Studio, second floor',
  });
  meeting(
    'Customer call: Valencia',
    at(0, 16),
    30,
    guests('tomas demo layla', ['accepted', 'tentative']),
    online('valencia'),
  );
  meeting('Coffee with Zuri', at(0, 16.25), 30, guests('zuri demo', ['accepted', 'accepted']));
  meeting('Press photos', at(0, 16), 60, guests('nora demo', ['accepted', 'declined']));
  meeting('Summer day', at(9, 0), 1440, guests('zuri demo mira samuel', ['accepted', 'accepted']), {
    isAllDay: true,
    location: 'At the lake',
  });
  meeting('Roadmap workshop', at(1, 10), 120, guests('demo samuel mira amara'), {
    rooms: [meetingRooms[2]],
  });
  meeting('Budget check', at(-1, 15), 30, guests('henrik demo', ['accepted', 'accepted']));
  const slot = (days: number, hour: number) => {
    const start = at(days, hour);
    return {start, end: start + 30 * MINUTE};
  };
  meeting('Interview: iOS engineer', at(0, 17.5), 30, guests('samuel demo'), {
    slots: {first: slot(1, 9), second: slot(1, 15), third: slot(2, 11)},
  });

  const task = (
    title: string,
    content: string,
    due: number,
    priority: string,
    status: string,
    assignee = 'demo',
    owner = 'samuel',
  ) => {
    const id = `t${fixedId(`task ${title}`)}`;
    organisation.tasks.set(id, {
      id,
      accountId: HOME,
      title,
      content,
      ownerId: personId(owner),
      assignTo: [personId(assignee)],
      watchers: [personId(owner)],
      dOn: at(due, 17.5),
      priority,
      status,
      type: 'task',
      wsId: fixedId('workspace Product'),
      createdOn: now - 3 * DAY,
      changedAt: now - DAY,
    });
    return id;
  };
  const notes = task('Write the release notes', 'Lead with speed. <b>Short</b> sentences.', 0, '30', '20');
  task('Choose the launch screenshots', 'Mira has six candidates.', 1, '20', '10', 'demo', 'mira');
  task('Answer the beta testers', 'At least a line to each of them.', 2, '20', '10', 'demo', 'layla');
  task('Book the workshop room', '', -1, '10', '30', 'demo', 'demo');
  task('Check the store texts', 'All three languages.', 3, '20', '10', 'mira', 'demo');

  const notice = (from: string, text: string, minutesAgo: number, about: object) =>
    organisation.addNotice({
      id: `n${fixedId(`notice ${text}`)}`,
      userId: personId('demo'),
      from: personId(from),
      text,
      cOn: now - minutesAgo * MINUTE,
      ...about,
    });
  const news = fixedId('room Company News');
  const roadmap = fixedId('room Roadmap');
  const seen = {viewedAt: now - DAY, isRead: true};
  notice('amara', '<b>Amara Okafor</b> mentioned you in <b>Launch crew</b>', 6 * 1440 - 9, {
    entity: 'messages',
    cd: {
      t: 'mm',
      ed: {boardId: fixedId('chat Launch crew'), type: 'groupChat', id: `m${fixedId('Launch crew 2')}`},
    },
    ...seen,
  });
  notice('amara', '<b>Amara Okafor</b> commented on your post in <b>Roadmap</b>', 5 * 1440, {
    entity: 'posts',
    cd: {
      t: 'pc',
      ed: {
        boardId: roadmap,
        postId: `p${fixedId('Roadmap 0')}`,
        id: `c${fixedId('Roadmap 0 1')}`,
        postType: 'comment',
      },
    },
    ...seen,
  });
  notice('mira', '<b>Mira Lindholm</b> added you to <b>Icons &amp; Illustration</b>', 3 * 1440, {
    entity: 'board',
    cd: {t: 'bam', ed: {boardId: fixedId('room Icons & Illustration'), type: 'discussion'}},
    ...seen,
  });
  notice('nora', '<b>Nora Fitzgerald</b> invited you to the workspace <b>Book Corner</b>', 1500, {
    entity: 'ws',
    priority: true,
    cd: {t: 'wsa', ed: {wsId: fixedId('workspace Book Corner')}},
  });
  notice('samuel', '<b>Samuel Adeyemi</b> assigned you the task <b>Write the release notes</b>', 700, {
    entity: 'task',
    priority: true,
    cd: {t: 'zta', ed: {id: notes}},
  });
  notice('samuel', '<b>Samuel Adeyemi</b> posted in <b>Company News</b>', 125, {
    entity: 'posts',
    cd: {t: 'p', ed: {boardId: news, type: 'discussion', id: `p${fixedId('Company News 3')}`}},
  });
  notice('mira', '<b>Mira Lindholm</b> invited you to <b>Design critique</b>', 45, {
    entity: 'meeting',
    priority: true,
    cd: {t: 'zceu', eventId: `e${fixedId('meeting Design critique')}`, ed: {}},
  });
}
