import {pdf, voiceClip, voiceClipSize} from '../media/documents';
import {chartPicture, scenery, type Scene} from '../media/scenery';
import {fixedId, localUrl} from './ids';
import type {Organisation} from './organisation';
import {HOME, personId, SECOND} from './people';
import type {Board, Component, Message, Person} from './types';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;

export const text = (componentBody: string): Component => ({
  componentId: '',
  componentType: 'text',
  componentBody,
});

/**
 * Returns the components of a message in the app's order: files first, text last. Their ids are the same
 * after a restart of the server.
 */
export const parts = (key: string, what: string | Component[]): Component[] =>
  (typeof what === 'string' ? [text(what)] : what)
    .sort((one, other) => Number(one.componentType === 'text') - Number(other.componentType === 'text'))
    .map((part, at) => ({...part, componentId: part.componentId || fixedId(`${key} ${at}`).slice(0, 6)}));

/** Creates the pictures, voice clips and documents in the demo messages. */
export class Attachments {
  constructor(private organisation: Organisation) {}

  private add(owner: string, name: string, type: string, size: number, read: () => Buffer) {
    const id = fixedId(`file ${name}`);
    // The id and key are always the same, because phones have stored messages that contain these URLs.
    return this.organisation.addFile({
      id,
      key: fixedId(`key ${name}`),
      ownerId: personId(owner),
      name,
      type,
      read,
      size,
    });
  }

  picture(owner: string, name: string, scene: Scene | 'chart'): Component {
    const draw = () => (scene === 'chart' ? chartPicture() : scenery(scene));
    const file = this.add(owner, name, 'image/png', scene === 'chart' ? 5200 : 65_000, draw);
    const url = localUrl(`files/${file.id}/thumbnail?key=${file.key}`);
    return {
      ...this.part(file.id, 'image', file.size, name),
      thumbnailURL: url,
      componentThumbnails: [{width: 320, height: 240, size: 'smaller', url}],
    };
  }
  voice(owner: string, name: string, seconds: number): Component {
    const file = this.add(owner, name, 'audio/wav', voiceClipSize(seconds), () =>
      voiceClip(seconds, owner === 'mira' ? 215 : 140),
    );
    const length = `00:${String(seconds).padStart(2, '0')}`;
    return {...this.part(file.id, 'audio', file.size, name), componentLength: length};
  }
  document(owner: string, name: string, lines: string[]): Component {
    const content = name.endsWith('.pdf') ? pdf(name, lines) : Buffer.from(lines.join('\n'));
    const type = name.endsWith('.pdf') ? 'application/pdf' : 'text/csv';
    const file = this.add(owner, name, type, content.length, () => content);
    return this.part(file.id, 'attachment', file.size, name);
  }
  private part(
    fileId: string,
    componentType: Component['componentType'],
    size: number,
    filename: string,
  ): Component {
    return {
      componentId: fileId.slice(0, 6),
      componentType,
      componentFileId: fileId,
      componentSize: String(size),
      componentData: {filename},
    };
  }
}

/** Returns a message component that says what has happened in a chat or room, such as a new member. */
export function timeline(eventType: string, initiator: Person, resources: unknown[] = []): Component {
  return {
    componentId: '',
    componentType: 'timeline',
    componentData: {eventType, eventInitiator: eventPerson(initiator), resources},
  };
}
export const eventPerson = ({id, fN, lN, emailId}: Person) => ({
  userId: id,
  firstName: fN,
  lastName: lN,
  emailId,
});

type Line = [from: string, minutesAgo: number, what: string | Component[], more?: Partial<Message>];

export function seedChats(organisation: Organisation) {
  const now = Date.now();
  const files = new Attachments(organisation);
  const me = 'demo';

  function chat(name: string, members: string, lines: Line[], more: Partial<Board> = {}): Board {
    const names = members.split(' ');
    const isGroup = names.length > 2;
    const oldest = now - (lines[0][1] + 5) * MINUTE;
    const board = organisation.addBoard({
      id: fixedId(`chat ${name}`),
      accountId: HOME,
      type: isGroup ? 'groupChat' : 'directChat',
      name: isGroup ? name : '',
      ownerId: personId(names[0]),
      createdOn: oldest,
      ...more,
    });
    for (const member of names)
      organisation.join(board, personId(member), member === names[0] ? 50 : 25, oldest);
    for (const [at, [from, minutesAgo, what, about]] of lines.entries()) {
      organisation.addMessage(board, {
        id: `m${fixedId(`${name} ${at}`)}`,
        boardId: board.id,
        fromId: personId(from),
        createdOn: now - minutesAgo * MINUTE,
        components: parts(`${name} ${at}`, what),
        ...about,
      });
    }
    for (const member of names) organisation.markRead(board, personId(member));
    board.changedAt = board.sortTime;
    return board;
  }
  /** Marks the last `count` messages of a chat as unread for the demo user. */
  function unread(board: Board, count: number) {
    const messages = organisation.messages.get(board.id)!.slice(-count);
    for (const message of messages) delete message.readAt[personId(me)];
    const membership = board.members.get(personId(me))!;
    Object.assign(membership, {unread: count, firstUnreadAt: messages[0].createdOn});
  }
  const person = (name: string) => organisation.person(personId(name));
  const reacted = (kind: 'like' | 'laugh', ...names: string[]) => ({
    reactions: {[kind]: names.map(name => ({userId: personId(name), rAt: now - HOUR}))},
  });

  const mira = chat('mira', 'mira demo', [
    ['mira', 3 * 1440, 'Morning! I put the first round of onboarding screens together.'],
    [
      'mira',
      3 * 1440 - 1,
      [files.picture('mira', 'onboarding-mood.png', 'morning')],
      reacted('like', 'demo'),
    ],
    ['demo', 3 * 1440 - 8, 'These are lovely. The light feels right for the first thing people see.'],
    ['demo', 3 * 1440 - 9, 'Could we try a warmer one as well?'],
    [
      'mira',
      2 * 1440 + 30,
      [
        text('Sure, here are three to compare:'),
        files.picture('mira', 'warm-sunset.png', 'sunset'),
        files.picture('mira', 'calm-coast.png', 'coast'),
        files.picture('mira', 'late-dusk.png', 'dusk'),
      ],
    ],
    ['demo', 2 * 1440 + 12, 'The sunset one. No contest 😍'],
    ['mira', 1440 + 90, [files.voice('mira', 'voice-note.wav', 7)]],
    ['demo', 1440 + 70, 'Good point about the empty states, let us do those first.'],
    [
      'mira',
      52,
      'Have you seen this? https://www.w3.org/WAI/tips/designing/',
      {
        linkPreviews: [
          {
            title: 'Designing for Web Accessibility',
            description: 'Tips for user interface and visual design.',
            url: 'https://www.w3.org/WAI/tips/designing/',
            source: 'https://www.w3.org/WAI/tips/designing/',
            site: 'w3.org',
            type: 'link',
          },
        ],
      },
    ],
    ['mira', 14, 'Also: are you free for a quick look before the review at noon?'],
    ['mira', 12, 'I only need ten minutes 🙏'],
  ]);
  unread(mira, 3);
  mira.members.get(personId(me))!.star = true;

  const launch = chat('Launch crew', 'demo mira amara yuki samuel priya', [
    [
      'demo',
      6 * 1440,
      [
        timeline(
          'thread_add_member',
          person('demo'),
          ['mira', 'amara', 'yuki'].map(name => eventPerson(person(name))),
        ),
      ],
    ],
    ['demo', 6 * 1440 - 2, 'Welcome, everyone! Two weeks to go until 2.0 is out.'],
    [
      'amara',
      6 * 1440 - 9,
      `@${person(me).fN}, the new sync is on staging since this morning. 40% fewer requests.`,
      {...reacted('like', 'demo', 'yuki', 'samuel'), mentions: [person(me).emailId]},
    ],
    [
      'yuki',
      5 * 1440,
      [
        text('Build 214, cold start on a three-year-old phone:'),
        files.picture('yuki', 'cold-start.png', 'chart'),
      ],
    ],
    ['samuel', 5 * 1440 - 20, 'That curve makes me happy.'],
    ['demo', 4 * 1440, [timeline('thread_subject_change', person('demo'), [{threadSubject: 'Launch crew'}])]],
    [
      'priya',
      2 * 1440,
      [
        text('Test plan for the release, comments welcome.'),
        files.document('priya', 'release-test-plan.pdf', [
          '1. Install over the previous version',
          '2. Sign in, sign out, sign in as someone else',
          '3. Send while offline',
          '4. Open from a notification',
        ]),
      ],
    ],
    ['mira', 1440 + 300, 'Store screenshots are done in all three languages.'],
    ['samuel', 190, 'Release notes: I would lead with speed. People notice speed.'],
    [
      'yuki',
      95,
      'Agreed. "Opens before you have put the coffee down."',
      reacted('laugh', 'mira', 'demo', 'amara'),
    ],
    ['amara', 33, 'Last open issue is merged. Staging is green ✅'],
  ]);
  unread(launch, 2);
  launch.logo = {type: 'emoji', val: {category: 'travel', unicode: '1f680'}};

  unread(
    chat('layla', 'layla demo', [
      ['layla', 2 * 1440, 'صباح الخير أليكس، العملاء في دبي سعداء جدًا بالنسخة الجديدة.'],
      ['demo', 2 * 1440 - 15, 'Wonderful news, thank you Layla! Anything they miss?'],
      ['layla', 2 * 1440 - 31, 'فقط البحث داخل الملفات. سأرسل لك ملخصًا بعد الاجتماع غدًا.'],
      [
        'layla',
        74,
        [
          text('هذا هو الملخص كما وعدت 👇'),
          files.document('layla', 'dubai-feedback.csv', [
            'topic,votes',
            'Search in files,14',
            'Darker dark mode,6',
            'Shorter voice notes,3',
          ]),
        ],
      ],
    ]),
    1,
  );

  chat('amara', 'demo amara', [
    ['demo', 1440 + 400, 'How risky is the migration, honestly?'],
    [
      'amara',
      1440 + 380,
      'Honest answer: the migration itself is simple, it only adds three columns and two indexes. What worried me was what happens when somebody closes the app halfway through. So I ran it four hundred times on copies of real databases and killed the process at a random moment each time. Every single one came back intact, and the ones that had been interrupted simply continued at the next start.\n\nThe slowest phone needed 1.8 seconds for 60,000 messages. We show the normal loading screen for that, once, and never again. If you want to see the numbers, the script prints a small table at the end; I can walk you through it tomorrow after stand-up.',
    ],
    ['demo', 1440 + 371, 'That is the best kind of answer. Ship it.', {}],
    ['amara', 1440 + 360, '🚢'],
  ]);

  const yuki = chat('yuki', 'yuki demo', [
    ['yuki', 4 * 1440, '新しいアプリ、とても速いですね！'],
    ['demo', 4 * 1440 - 4, 'ありがとう、Yuki! All yours, you know.'],
    ['yuki', 260, 'Could you look at the gesture on the chat list? It fights with the drawer.'],
    ['demo', 240, [], {state: 'recalled'}],
    ['demo', 238, 'Found it, the drawer starts too far in. Fixed on my branch.', {isEdited: true}],
  ]);
  const [, , question] = organisation.messages.get(yuki.id)!;
  organisation.addMessage(yuki, {
    id: `m${fixedId('yuki reply')}`,
    boardId: yuki.id,
    fromId: personId('yuki'),
    createdOn: now - 200 * MINUTE,
    components: [{...text('Works like a charm now, thanks!'), componentId: 'a81c02'}],
    replyTo: {type: 'message', messageId: question.id, boardId: yuki.id},
  });
  organisation.markRead(yuki, personId(me));
  yuki.changedAt = yuki.sortTime;

  const lunch = chat('Lunch 🍜', 'zuri demo nora tomas henrik ingrid', [
    ['zuri', 1440 + 120, 'Ramen or the new place by the canal?'],
    ['tomas', 1440 + 118, 'Canal! They have a terrace.'],
    ['nora', 1440 + 110, [files.picture('nora', 'terrace.png', 'coast')], reacted('like', 'zuri', 'tomas')],
    ['henrik', 160, 'Table for six at 12:45, under my name.'],
    ['ingrid', 150, 'Running five minutes late, order without me'],
  ]);
  lunch.members.get(personId(me))!.muteTill = now + 8 * HOUR;
  unread(lunch, 2);

  chat('rafael', 'rafael demo', [
    ['rafael', 5 * 1440, 'New badges are ready at the front desk.'],
    ['demo', 5 * 1440 - 30, 'Thanks! Picking mine up after lunch.'],
  ]);
  chat('nora', 'demo nora', [
    ['demo', 7 * 1440, 'Do you need quotes from the team for the launch post?'],
    ['nora', 7 * 1440 - 45, 'Yes please! Two sentences each, nothing polished.'],
    ['nora', 6 * 1440 + 10, [files.voice('nora', 'launch-post-idea.wav', 12)]],
  ]);
  chat('samuel', 'samuel demo', [
    ['samuel', 9 * 1440, 'One-to-one moved to Thursday, same time. Bring the roadmap if you can.'],
  ]);

  // Chats without the demo user.
  chat('Design review', 'mira yuki nora', [
    ['mira', 300, 'Icons, round two. Opinions?'],
    ['nora', 290, 'The calendar one reads as a printer to me.'],
  ]);
  const harbour = {accountId: SECOND};
  chat('harbour', 'elena samuel-harbour', [['elena', 90, 'Pier three is free again from noon.']], harbour);
}
