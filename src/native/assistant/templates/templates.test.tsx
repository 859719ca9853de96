import {act, fireEvent, render, screen} from '@testing-library/react-native';
import {nothing} from '@/lib/empty';
import {forms, otherLayouts, templateRecords} from '../gallery/records';
import {ProposeTimesViewMoreScreen} from '../viewMore/ProposeTimesViewMoreScreen';
import {BotMessageText} from './BotMessageText';
import {templateTable} from './templateTable';
import type {TemplateProps} from './templateProps';

const NOON = new Date(2026, 9, 20, 12).getTime();
const records = templateRecords(NOON, 'https://pictures.test/');
const layouts = otherLayouts(records);

beforeEach(() => jest.useFakeTimers({now: NOON, doNotFake: ['performance']}));
afterEach(() => jest.useRealTimers());

const report = jest.fn();
function show(record: Record<string, any>, props: TemplateProps = {isLastMsz: true}) {
  report.mockClear();
  const [View, prop] = templateTable[record.template_type];
  const given = {template_type: record.template_type, [prop]: record};
  return render(<View {...given} onListItemClick={report} onViewMoreClick={report} {...props} />);
}
const lastReport = () => report.mock.calls.at(-1);

/** Returns the record with every text, number and flag replaced by `leaf`, at any depth. */
const withLeaves = (value: unknown, leaf: unknown, key = ''): any =>
  typeof value !== 'object' || !value
    ? ['template_type', 'view', 'listViewType'].includes(key)
      ? value
      : leaf
    : Array.isArray(value)
      ? value.map(one => withLeaves(one, leaf))
      : Object.fromEntries(Object.entries(value).map(([name, one]) => [name, withLeaves(one, leaf, name)]));

test('every template renders records with missing or wrong fields', () => {
  const all = [...Object.values(records), ...Object.values(layouts)].filter(
    ({template_type}) => templateTable[template_type],
  );
  expect(all).toHaveLength(Object.keys(templateTable).length + 2);
  for (const record of all) {
    for (const form of Object.values(forms)) show(form(record)).unmount();
    const wrong = Object.fromEntries(
      Object.keys(record).map(key => [key, key === 'template_type' ? record[key] : 7]),
    );
    show(wrong).unmount();
    for (const leaf of [7, true, null, {}, ['x']]) show(withLeaves(record, leaf)).unmount();
  }
});

const {title: _, ...accept} = records.default_card_template.elements[0].buttons[0];
test.each<[kind: string, control: string, item: unknown]>([
  [
    'calendar_events',
    'Stand-up',
    expect.objectContaining({title: 'Stand-up', default_action: {payload: 'meeting-0'}}),
  ],
  [
    'cancel_calendar_events',
    'Stand-up',
    expect.objectContaining({chosenDate: 'Stand-up : Today, 09:00 AM - 09:30 AM'}),
  ],
  ['pick_slot_template', 'Propose times', {selectionType: 'propose_times', payload: 'Propose times'}],
  ['task_list_full_preview', 'Book the venue', records.task_list_full_preview.elements[1]],
  ['task_list_full_preview', '+1 more', {}],
  ['task_disambiguation', 'Design', {type: 'postback', payload: 'w1', title: 'Design'}],
  ['task_disambiguation', 'Bugs & wishes', {type: 'postback', payload: 't1', title: 'Bugs &amp; wishes'}],
  [
    'task_disambiguation',
    'Planning',
    expect.objectContaining({type: 'table', action_type: 'show_workspace'}),
  ],
  ['listView', 'Travel', records.listView.elements[0].default_action],
  ['listWidget', 'Ask', records.listWidget.elements[0].value.button],
  ['generic_button_template', 'Open the task', records.generic_button_template.buttons[0]],
  ['default_card_template', 'Accept', {type: accept.type, payload: accept.payload}],
  ['proposeTimes', 'Thursday, 11:30 AM', expect.objectContaining({payload: '2', isFromSingleSlot: true})],
  [
    'proposeTimes',
    'More times',
    expect.objectContaining({headeTitle: 'More times', payload: records.proposeTimes}),
  ],
  ['default_card_template', '+2 More', expect.objectContaining({action_type: 'show_buttons'})],
  ['dateTemplate', records.dateTemplate.text, records.dateTemplate],
  ['advancedListTemplate', '+2 More', expect.objectContaining({action_type: 'show_buttons'})],
  ['advancedMultiListTemplate', 'Join the call', {type: 'web_url', url: 'https://example.com/call'}],
  ['advancedMultiListTemplate', 'Stand-up', expect.objectContaining({payload: {eventId: 'meeting-0'}})],
])('%s: a tap on "%s" is reported', (kind, control, item) => {
  show(records[kind]);
  fireEvent.press(screen.getAllByText(control)[0]);
  expect(lastReport()).toEqual([kind, item]);
  expect(report).toHaveBeenCalledTimes(1);
});

test.each([
  'listWidget',
  'generic_button_template',
  'proposeTimes',
  'attendee_slots_template',
  'advancedListTemplate',
  'cancel_calendar_events',
])('an older answer of the kind "%s" ignores taps', kind => {
  show(records[kind], {isLastMsz: false});
  for (const button of screen.getAllByRole('button', {includeHiddenElements: true})) fireEvent.press(button);
  expect(report).not.toHaveBeenCalled();
});

test('a time slot labelled "Tomorrow" is sent as "Today" on the next day', () => {
  show(records.pick_slot_template);
  const button = screen.getByText('Tomorrow, 10:00 AM to 10:30 AM');
  jest.setSystemTime(NOON + 86400_000);
  fireEvent.press(button);
  expect(lastReport()?.[1].selectedSlot).toBe('Today, 10:00 AM to 10:30 AM');
  act(() => jest.advanceTimersByTime(60_000));
  expect(screen.getByText('Today, 10:00 AM to 10:30 AM')).toBeTruthy();
});

test('"Confirm" sends the ticked slots and needs at least one, "Decline" needs none', () => {
  show(records.attendee_slots_template);
  const boxes = screen.getAllByRole('checkbox');
  fireEvent.press(boxes[0]);
  fireEvent.press(screen.getByText('Confirm'));
  expect(lastReport()?.[1]).toMatchObject({
    isFrom: 'respond_slots',
    selectedSlots: [
      {title: 'Thu, Oct 22, 09:00 AM to 10:00 AM'},
      {title: 'Fri, Oct 23, 11:00 PM to Sat, Oct 24, 12:30 AM'},
    ],
  });
  boxes.slice(1).forEach(box => fireEvent.press(box));
  fireEvent.press(screen.getByText('Confirm'));
  expect(report).toHaveBeenCalledTimes(1);
  fireEvent.press(screen.getByText('Decline'));
  expect(lastReport()?.[1]).toMatchObject({title: 'Decline', selectedSlots: []});
});

test('a button sends the ticked options, and a full screen closes before that', () => {
  const callGoBack = jest.fn(() => expect(report).not.toHaveBeenCalled());
  const place = {isFromViewMore: true, route: {params: {callGoBack}}, navigation: {setOptions: nothing}};
  show(records.advancedListTemplate, place);
  fireEvent.press(screen.getByText('With the whole thread'));
  fireEvent.press(screen.getByText('With the attachment'));
  fireEvent.press(screen.getByText('Forward'));
  const text = 'Forward: thread,attachment,';
  expect(lastReport()?.[1]).toMatchObject({class: 'p-button', title: text, payload: text});
  expect(callGoBack).toHaveBeenCalledTimes(1);
  report.mockClear();
  fireEvent.press(screen.getByText('Accept')); // the button of another item
  expect(lastReport()?.[1]).toMatchObject({title: 'Accept', payload: 'Accept'});
});

test('a button sends what was ticked right before it, even if the phone is busy', () => {
  const tapBoth = (tick: string, button: string) =>
    act(() => [tick, button].forEach(text => fireEvent.press(screen.getByText(text))));
  show(records.advancedListTemplate);
  tapBoth('With the attachment', 'Forward');
  expect(lastReport()?.[1].payload).toBe('Forward: attachment,');
  show(records.attendee_slots_template);
  tapBoth('Thu, Oct 22, 09:00 AM to 10:00 AM', 'Confirm');
  expect(lastReport()?.[1].selectedSlots).toHaveLength(2);
});

test('up to three proposed times can be chosen from all tabs together', () => {
  const params = {payload: records.proposeTimes, template_type: 'proposeTimes', onListItemClick: report};
  const navigation: any = {setOptions: nothing};
  render(<ProposeTimesViewMoreScreen navigation={navigation} route={{params} as never} />);
  const tap = (text: string) => fireEvent.press(screen.getByText(text));
  ['Friday, 09:00 AM', 'Tomorrow, 10:00 AM', 'Tomorrow, 02:00 PM', 'Thursday, 11:30 AM', 'Morning'].forEach(
    tap,
  );
  expect(screen.getAllByRole('checkbox', {checked: true})).toHaveLength(2);
  ['Tomorrow, 10:00 AM', 'Thursday, 11:30 AM', 'Confirm'].forEach(tap);
  const chosen = lastReport()?.[1].selectedSlots.map(({value}: {value: string}) => value);
  expect(chosen).toEqual(['slot-3', 'slot-1', 'slot-2']);
});

test('a choice inside a text ignores taps as soon as a newer answer follows', () => {
  report.mockClear();
  const text = (isLastMsz: boolean) => (
    <BotMessageText {...records.quick_replies} isLastMsz={isLastMsz} onListItemClick={report} />
  );
  const {rerender} = render(text(true));
  fireEvent.press(screen.getByText('Yes, please'));
  rerender(text(false));
  fireEvent.press(screen.getByText('Yes, please'));
  expect(report.mock.calls).toEqual([['quick_replies', {title: 'Yes, please', postback: 'yes'}]]);
});

test('Markdown characters in e-mails and file names are shown as typed', () => {
  const {zolva_search_carousel, files_search_carousel} = records;
  const mail = {subject: '# 3 *Urgent*', from: 'Hana <hana@venue.test>', desc: '# Hello\n- all'};
  show({...zolva_search_carousel, elements: [{emails: [mail]}]});
  for (const text of [mail.subject, mail.from, '# Hello - all']) screen.getByText(text);
  show({...files_search_carousel, elements: [{fileName: '__init__.py'}]});
  screen.getByText('__init__.py');
});

test('an invalid field or entry does not affect the others', () => {
  const {advancedListTemplate, proposeTimes, meeting_confirmation, task_disambiguation} = records;
  show({...advancedListTemplate, listItemDisplayCount: 'all'});
  expect(screen.getByText('Photos of the summer party')).toBeTruthy();

  const slotId = {id: 3};
  show({...proposeTimes, elements: [{title: 'At noon', payload: slotId}]});
  fireEvent.press(screen.getByText('At noon'));
  expect(lastReport()?.[1].payload).toEqual(slotId);

  const [meeting] = meeting_confirmation.elements;
  show({...meeting_confirmation, elements: [{...meeting, slots: [null, {start: 'x'}, ...meeting.slots]}]});
  expect(screen.getByText('Wed, Oct 21, 10:00 AM to 10:30 AM')).toBeTruthy();
  expect(screen.queryByText('Selected Slots')).toBeNull();

  const [tables] = task_disambiguation.elements;
  show({...task_disambiguation, elements: [{...tables, elements: [{id: 'nameless'}, ...tables.elements]}]});
  expect(screen.getByText('1 more')).toBeTruthy();
});
