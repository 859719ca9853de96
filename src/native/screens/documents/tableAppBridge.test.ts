import {startCall, type RowOfNotification, type WebBoard} from './tableAppBridge';

const account = {authorization: {accessToken: 'secret'}, userInfo: {id: 'me'}};
const appServer = 'https://app.example.com/';
const ask = (board: Partial<WebBoard>, route: RowOfNotification = {}, origin = 'https://app.example.com') =>
  startCall({board: {id: 'local', _id: 'b1', ...board}, route, account, origin, appServer});

test.each<[string, Partial<WebBoard>, RowOfNotification, object]>([
  ['a table', {type: 'table', payload: {pages: []}}, {}, {event: 'initTableApp', ids: ['', 'b1', '']}],
  [
    'a document',
    {type: 'document', payload: {pages: [{id: 'p1'}]}},
    {},
    {event: 'initDocApp', ids: ['p1', 'b1', '']},
  ],
  [
    'a row from the search',
    {type: 'tableRows', rows: [{id: 'r1'}]},
    {},
    {event: 'initTableRow', ids: ['', 'b1', 'r1']},
  ],
  [
    'a row from a notification',
    {type: 'table', rows: [{id: 'r1'}], payload: {pages: [{id: 'p1'}]}},
    {isFromBellNotf: true, type: 'tableRows', tableId: 't2', rowId: 'r2'},
    {event: 'initTableRow', ids: ['', 't2', 'r2']},
  ],
])('the page gets the ids of %s', (_, board, route, {event, ids}: any) => {
  const {name, argument} = ask(board, route) as {name: string; argument: any};
  const {pageId, tableId, rowId, boardId, authorization} = argument.data;
  expect([name, argument.event]).toEqual(['initializeTableApp', event]);
  expect([pageId, tableId, rowId]).toEqual(ids);
  expect([boardId, authorization]).toEqual(['b1', account.authorization]);
});

test.each([
  ['https://app.example.com/report', 'https://app.example.com', true],
  ['https://evil.test/', 'https://evil.test', false],
  ['https://app.example.com/report', 'https://evil.test', false],
  ['https://evil.test/', 'https://app.example.com', false],
  ['http://app.example.com/', 'http://app.example.com', false],
  ['https://app.example.com@evil.test/', 'https://evil.test', false],
  ['javascript:alert(1)', '', false],
])('a board with the URL %s and a page from %s gets the account: %s', (url, origin, isGiven) => {
  expect(!!ask({type: 'embeddedweb', payload: {url}}, {}, origin)).toBe(isGiven);
});
