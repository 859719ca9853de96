import {setCurrentUserSource} from './currentUser';
import {
  getAttachmentCount,
  getFileKilobyteSize,
  getPrettifiedFileSize,
  msgTimelineObj,
  timelineFormat,
  type TimelineEvent,
} from './timeline';

const at = (year: number, month: number, day: number, hour = 9, minute = 5) =>
  new Date(year, month - 1, day, hour, minute);

describe('times', () => {
  beforeEach(() => jest.useFakeTimers({now: at(2024, 3, 6)}));
  afterEach(() => jest.useRealTimers());

  test.each([
    ['time', '09:05 AM'],
    ['thread', 'Jan 5'],
    ['message', 'Jan 5, 2024'],
    ['monthNameDateFullyear', 'Jan 5, 2024'],
    ['M/DD/YYYY', '01/05/2024'],
    ['DD/M/YYYY', '05/01/2024'],
    ['YYYY-MM-DD', '2024-01-05'],
    ['numberDateTime', '05/01/2024 - 09:05 AM'],
    ['fulldate', 'Fri, Jan 5, 2024, 09:05 AM'],
    ['postViaEmail', 'Friday, 5 Jan 2024 09:05 AM'],
    ['remiderTime', '09:05 AM, Jan 5, 2024'],
    ['dateAndTime', 'Fri, Jan 05 , 09:05 AM'],
    ['post', 'Jan 05, 09:05 AM'],
    ['discList', '05/01/24'],
    ['filter', 'Fri, Jan 5'],
  ])('"%s" of an ordinary day', (kind, text) => {
    expect(timelineFormat(at(2024, 1, 5), kind)).toBe(text);
  });

  test.each([
    ['thread', '12:30 AM', 'Yesterday', 'Mar 7'],
    ['message', 'Today', 'Yesterday', 'Mar 7, 2024'],
    ['remiderTime', '12:30 AM, Today', '12:30 AM, Mar 5, 2024', '12:30 AM, Tomorrow'],
    ['post', '12:30 AM', 'Mar 05, 12:30 AM', 'Mar 07, 12:30 AM'],
    ['discList', '12:30 AM', 'Yesterday', '07/03/24'],
  ])('"%s" today, yesterday and tomorrow', (kind, ...texts) => {
    expect([6, 5, 7].map(day => timelineFormat(at(2024, 3, day, 0, 30), kind))).toEqual(texts);
  });

  test('the same weekday and date of another year is another day', () => {
    expect(timelineFormat(at(2019, 3, 6), 'message')).toBe('Mar 6, 2019');
  });

  test.each(['filter', 'thread'])('no valid date shows nothing as "%s"', kind => {
    expect(timelineFormat('soon', kind)).toBe('');
  });
});

describe('events', () => {
  const me = {userId: 'me', firstName: 'Mia'};
  const ann = {userId: 'a', firstName: 'Ann', lastName: 'Ash'};
  const cat = {userId: 'c', emailId: 'cat@zolva.test'};
  beforeAll(() => setCurrentUserSource({getUserId: () => 'me'}));

  const told = (event: TimelineEvent, boardKind?: string) => {
    const texts = msgTimelineObj(event, undefined, boardKind);
    return texts.actionTakerText + texts.middleText + texts.actionReceiverText + texts.postText;
  };

  test.each<[string, TimelineEvent['resources'], string, string]>([
    ['board_add_member', [me], 'Ann Ash added you', 'Ann Ash added you'],
    ['ws_remove_member', [me, cat], 'Ann Ash removed 2 others', 'Ann Ash removed 2 others'],
    ['thread_member_left', [ann], 'Ann Ash left the chat', 'Ann Ash left the discussion'],
    ['ws_member_left', [ann], 'Ann Ash left the workspace', 'Ann Ash left the workspace'],
    [
      'board_name_change',
      [{topicName: 'Ops'}],
      'Ann Ash updated the chat name to Ops',
      'Ann Ash updated the discussion name to Ops',
    ],
    [
      'board_email_disabled',
      [cat],
      'Email posting is restricted to this discussion',
      'Email posting is restricted to this discussion',
    ],
    ['board_created', [cat], 'Ann Ash created this chat', 'Ann Ash created this discussion'],
    ['board_email_change', undefined, ...twice('Ann Ash updated the discussion email to ')],
    ['something_new', [cat], 'Ann Ashcat@zolva.test', 'Ann Ashcat@zolva.test'],
  ])('"%s" in a chat and in a room', (eventType, resources, inChat, inRoom) => {
    const event = {eventType, resources, eventInitiator: ann};
    expect([told(event, 'chat'), told(event, 'discussion')]).toEqual([inChat, inRoom]);
  });

  test('whoever acted is named by the same rule', () => {
    const takers = [me, cat].map(eventInitiator => msgTimelineObj({eventInitiator}).actionTakerText);
    expect(takers).toEqual(['You', 'cat@zolva.test']);
    expect(msgTimelineObj({eventInitiator: ann}, 'a').actionTakerText).toBe('You');
  });
});

test('media and sizes', () => {
  const parts = ['attachment', 'image', 'text', 'attachment'].map(componentType => ({componentType}));
  expect(getAttachmentCount(parts)).toBe(' 1 image  2 files');
  expect(getAttachmentCount()).toBe('');
  expect([0, 1536, '1536', 128].map(getFileKilobyteSize)).toEqual([
    '0.00 kb',
    '1.50 kb',
    '1.50 kb',
    '0.13 kb',
  ]);
  expect(getPrettifiedFileSize(1024)).toBe('1.00 kB');
});

function twice(text: string): [string, string] {
  return [text, text];
}
