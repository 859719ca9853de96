import {setCurrentUserSource} from './currentUser';
import {getNameFromUserObject, memberListToText, shortName} from './names';
import {getThreadContact} from './unused/threadContact';

const me = {id: 'me', fN: 'Mia ', lN: 'Moss'};
const ann = {id: 'a', fN: 'Ann', lN: 'Ash'};
const ben = {id: 'b', fN: 'Ben', lN: 'Bay'};
const cat = {id: 'c', emailId: 'cat@zolva.test'};
const dan = {id: 'd', fN: 'Dan', lN: ''};

let signedIn: string | undefined;
beforeAll(() => setCurrentUserSource({getUserId: () => signedIn}));
beforeEach(() => (signedIn = 'me'));

test('a person\'s name is the full name, otherwise the e-mail address, and "You" for the signed-in user', () => {
  expect([me, ann, cat, dan, {}, undefined].map(person => getNameFromUserObject(person))).toEqual([
    'You',
    'Ann Ash',
    'cat@zolva.test',
    'Dan',
    undefined,
    undefined,
  ]);
  expect(getNameFromUserObject(me, false)).toBe('Mia Moss');
  expect([ann, {fN: ' ', lN: 'Ash'}, cat, undefined].map(shortName)).toEqual([
    'Ann',
    'Ash',
    'cat@zolva.test',
    '',
  ]);
  const turning = {...ann, fN: 'Ann\u202E'}; // reverses the reading direction of the last name
  expect([getNameFromUserObject(turning), getThreadContact([], turning, 'me')]).toEqual([
    'Ann Ash',
    'Ann Ash',
  ]);
  signedIn = undefined;
  expect(getNameFromUserObject({emailId: 'guest@zolva.test'})).toBe('guest@zolva.test');
});

test.each([
  [[ann, ben, cat, dan], 4, 'Ann Ash, Ben Bay, cat@zolva.test, + 1 Other'],
  [[ann, ben, cat, dan], 6, 'Ann Ash, Ben Bay, cat@zolva.test, + 3 Others'],
  [[me, ann], 2, 'You, Ann Ash'],
  [[ann, me], 2, 'Ann Ash, You'],
  [[], 0, ''],
])('the list of members %# names up to three people', (members, count, text) => {
  expect(memberListToText(members, count)).toBe(text);
});

test.each([
  [[ann, ben, me], dan, 'Ann, Ben, Dan'],
  [[me], ann, 'Ann Ash'],
  [[me], undefined, ''],
])('the title of a chat names the other people (%#)', (members, contact, text) => {
  expect(getThreadContact(members, contact, 'me')).toBe(text);
});
