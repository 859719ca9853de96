import {Linking} from 'react-native';
import {goBack, navigate} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {BotActions} from './BotActions';

let mockScreen = '';
jest.mock('@/lib/navigationService', () => ({
  navigate: jest.fn(),
  goBack: jest.fn(),
  getCurrentScreenName: () => mockScreen,
}));

const sendUserMessage = jest.fn();
const sendQuietly = jest.fn();
const showView = jest.fn();
const openURL = jest.spyOn(Linking, 'openURL').mockResolvedValue(undefined);
let actions: BotActions;

/** The last message to the bot, the last opened screen and the last opened link. */
const effects = () => ({
  said: sendUserMessage.mock.lastCall,
  opened: jest.mocked(navigate).mock.lastCall,
  link: openURL.mock.lastCall?.[0],
});
const nothing = {said: undefined, opened: undefined, link: undefined};
jest.useFakeTimers();
beforeEach(() => {
  jest.clearAllMocks();
  actions = new BotActions({sendUserMessage, sendQuietly, showView, lastUtterance: () => 'roadmap'});
});

const slots = [{title: 'A'}, {title: 'B'}];
const reply = {type: 'postback', title: {value: ' Yes '}, payload: 'task_complete: 17'};
const deepLink = {customData: {redirectUrl: {mob: 'mailapp://7'}}};
const {TASK_DETAILS, MEETING_DETAILS, ZOLVA_UNIVERSAL_SEARCH, ZOLVA_NOTIFICATIONS} = ROUTE_NAMES;
const params = (fields: object) => expect.objectContaining(fields);

test.each<[kind: string, action: unknown, effect: object]>([
  ['', 'Show my tasks', {said: ['Show my tasks']}],
  ['', {title: 'Nothing to do'}, {}],
  ['', undefined, {}],
  ['', reply, {said: ['Yes', reply, 'task_complete']}],
  ['', {...reply, payload: 'a:b:c'}, {said: ['Yes', expect.anything(), '']}],
  // Without a title, the payload is sent as the text.
  ['', {type: 'postback', payload: 'Travel'}, {said: ['Travel', expect.anything(), '']}],
  ['', {type: 'postback', payload: {a: 1}}, {said: ['', expect.anything(), '']}],
  ['', {type: 'url', redirectUrl: {dweb: 'notes://1'}}, {link: 'notes://1'}],
  ['', {type: 'url', url: 'https://example.com', redirectUrl: {mob: 'a:b'}}, {link: 'https://example.com'}],
  ['', {type: 'url', url: 'java\nscript:alert(1)'}, {}],
  ['task_list_full_preview', {type: 'clientCall', id: 't1'}, {opened: [TASK_DETAILS, {taskId: 't1'}]}],
  [
    'generic_button_template',
    {type: 'clientCall', externalData: {type: 'task', id: 't2'}},
    {opened: [TASK_DETAILS, {taskId: 't2'}]},
  ],
  [
    'advancedMultiListTemplate',
    {type: 'clientCall', payload: {eventId: 'm1'}},
    {opened: [MEETING_DETAILS, params({eventId: 'm1'})]},
  ],
  ['listView', {type: 'clientCall', id: 't1'}, {}],
  [
    '',
    {type: 'action', action: 'confirm_slots', title: 'Confirm', selectedSlots: slots},
    {said: ['Confirm Availability for 2 slots\n1. A\n2. B', {slots}]},
  ],
  ['', {type: 'action', action: 'confirm_slots', title: 'Decline'}, {said: ['Decline', {slots: []}]}],
  ['', {type: 'action', action: 'widget_notification'}, {opened: [ZOLVA_NOTIFICATIONS, expect.anything()]}],
  [
    '',
    {type: 'bot_msz', message: 'Start Over', payload: 'startover'},
    {said: ['Start Over', 'startover', 'bot_msz']},
  ],
])('an answer of the kind "%s" runs the action %j', (kind, action, effect) => {
  actions.dispatchBotAction(action, kind);
  expect(effects()).toEqual({...nothing, ...effect});
});

test.each<[kind: string, choice: object, effect: object]>([
  [
    'search',
    {buttonTitle: 'Yes'},
    {opened: [ZOLVA_UNIVERSAL_SEARCH, params({payload: {userUtterance: 'roadmap'}, initialTab: 1})]},
  ],
  [
    'search',
    {buttonTitle: 'Yes', question: 'umbrellas'},
    {opened: [ZOLVA_UNIVERSAL_SEARCH, params({payload: {userUtterance: 'umbrellas'}, initialTab: 1})]},
  ],
  ['search', {buttonTitle: 'No'}, {}],
  [' button ', {payload: 'More'}, {said: ['More']}],
  ['quick_replies', {postback: 'yes'}, {said: ['yes']}],
  ['quick_replies', {}, {}],
  ['pick_slot_template', {selectionType: 'slot', selectedSlot: 'Today'}, {said: ['Today']}],
  ['calendar_events', {htmlLink: 'https://example.com/m'}, {link: 'https://example.com/m'}],
  ['zolva_search_carousel', {buttons: [{...deepLink, action: 'EMAIL_REDIRECT'}]}, {link: 'mailapp://7'}],
  ['zolva_search_carousel', {buttons: [deepLink]}, {}],
  ['files_search_carousel', {buttons: [deepLink]}, {link: 'mailapp://7'}],
  ['zolva_contact_lookup', {content_type: 'phone', value: '+46 8'}, {link: 'tel:+468'}],
  [
    'zolva_contact_lookup',
    {content_type: 'address', value: 'Kungsgatan 1 & 2'},
    {link: expect.stringMatching(/\?api=1&query=Kungsgatan%201%20%26%202$/)},
  ],
  [
    'zolva_welcome_summary',
    {payload: 'open_bell_notifications'},
    {opened: [ZOLVA_NOTIFICATIONS, expect.anything()]},
  ],
  ['carousel', {type: 'postback', title: 'Sign up'}, {said: ['Sign up', expect.anything(), '']}],
  ['announcement_carousel', {title: 'News'}, {}],
])('an answer of the kind "%s" handles a tap on %j', (kind, choice, effect) => {
  actions.onListItemClick(kind, choice);
  expect(effects()).toEqual({...nothing, ...effect});
});

test('cancelling a meeting keeps the quick replies, and a double tap cancels only one meeting', () => {
  for (const payload of ['m1', 'm2']) {
    actions.onListItemClick('cancel_calendar_events', {chosenDate: 'Today', default_action: {payload}});
  }
  expect(sendQuietly.mock.calls).toEqual([['Today', {meetingId: 'm1'}, 'cancel_meeting']]);
});

test('a double tap on "View more" neither chooses an item of the full list nor closes it', () => {
  actions.onViewMoreClick('cancel_calendar_events', {});
  const [route, {onListItemClick, callGoBack}] = jest.mocked(navigate).mock.lastCall as [string, any];
  mockScreen = route;
  const choose = () => {
    onListItemClick('cancel_calendar_events', {chosenDate: 'Today', default_action: {payload: 'm1'}});
    callGoBack();
    return [sendQuietly.mock.calls.length, jest.mocked(goBack).mock.calls.length];
  };
  expect(choose()).toEqual([0, 0]);
  jest.setSystemTime(Date.now() - 3600_000); // the phone's clock is set back
  jest.advanceTimersByTime(300);
  expect(choose()).toEqual([1, 1]);
});

test.each([
  ['advancedListTemplate', {previewModalTitle: 'Mail'}, {headerTitle: 'Mail'}],
  ['zolva_carousel', {elements: []}, {aticlesPayload: {elements: []}}],
  ['advancedMultiListTemplate', {tabName: 'drive'}, {initialTab: 5}],
  ['task_list_full_preview', {}, {initialTab: 2}],
  ['pick_slot_template', {form_actions: [{}]}, {listPayload: {form_actions: [{}]}}],
])('"View more" opens the full list of a "%s" answer', (kind, payload, wanted) => {
  actions.onViewMoreClick(kind, payload);
  expect(navigate).toHaveBeenCalledWith(expect.any(String), params(wanted));
});

test('"Other options" asks the bot for further times once if the answer has none', () => {
  for (let taps = 0; taps < 2; taps++)
    actions.onViewMoreClick('pick_slot_template', {elements: [{quick_slots: [{}]}]});
  expect(sendUserMessage.mock.calls).toEqual([['Other options']]);
});

const change = () =>
  actions.dispatchBotAction({type: 'action', action: 'Change slots', payload: {}}, 'proposeTimes');
test.each<[string, () => void, button: object, said: unknown[]]>([
  [
    'confirming times',
    change,
    {type: 'action', title: 'Confirm'},
    ['Selected time slots:\n1. A\n2. B', {slots}],
  ],
  [
    'confirming options',
    () => actions.onViewMoreClick('listView', {}),
    {type: 'action', title: 'Confirm'},
    ['Selected time slots:\n1. A\n2. B', {slots}],
  ],
  [
    'tapping another button',
    () => actions.onViewMoreClick('listView', {}),
    {type: 'postback', title: 'Ask a person'},
    ['Ask a person', expect.anything(), ''],
  ],
])('%s closes the selection screen, but not the screen below it', (_, open, button, said) => {
  open();
  const [route, {onListItemClick, callGoBack}] = jest.mocked(navigate).mock.lastCall as [string, any];
  mockScreen = route;
  jest.mocked(goBack).mockImplementation(() => (mockScreen = ROUTE_NAMES.VANTU));
  jest.advanceTimersByTime(300);
  onListItemClick('listView', {...button, isFrom: 'proposeTimes', selectedSlots: slots});
  callGoBack();
  expect(sendUserMessage).toHaveBeenCalledWith(...said);
  expect(goBack).toHaveBeenCalledTimes(1);
});
