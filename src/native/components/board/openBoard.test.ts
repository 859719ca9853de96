import {navigate} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {openLink} from '@/platform/links';
import {openBoard, type Place} from './openBoard';

jest.mock('@/lib/navigationService', () => ({navigate: jest.fn()}));
jest.mock('@/platform/links', () => ({openLink: jest.fn()}));

const {CHAT, DISCUSSION, DISCUSSION_WEBVIEW} = ROUTE_NAMES;
const row = {pageId: 'g', tableId: 't', rowId: 'r'};

test.each<[string, Place, string, object]>([
  ['directChat', {}, CHAT, {board_id: 'b'}],
  ['groupChat', {messageId: 'm'}, CHAT, {board_id: 'b', gotoMszId: 'm'}],
  ['discussion', {postId: 'p', isFromNotificationTab: true}, DISCUSSION, {gotoPostId: 'p'}],
  ['table', {row}, DISCUSSION_WEBVIEW, {...row, type: 'tableRows', isFromBellNotf: true}],
  ['embeddedweb', {}, DISCUSSION_WEBVIEW, {board: {id: 'b', type: 'embeddedweb'}}],
])('a board of type %s with %j opens %s', (type, place, route, parameters) => {
  expect(openBoard({id: 'b', type}, place)).toBe(true);
  expect(navigate).toHaveBeenLastCalledWith(route, expect.objectContaining(parameters));
});

test('a web page can open in the browser, and a type without a screen opens nothing', () => {
  jest.mocked(navigate).mockClear();
  openBoard({id: 'b', type: 'embeddedweb', payload: {url: 'https://a.test'}}, {inBrowser: true});
  expect(openLink).toHaveBeenCalledWith('https://a.test');
  expect(openBoard({id: 'b', type: 'widget'})).toBe(false);
  expect(navigate).not.toHaveBeenCalled();
});
