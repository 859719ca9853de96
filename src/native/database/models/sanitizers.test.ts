import {boardLogo, componentData} from './sanitizers';

test.each<[unknown, unknown]>([
  [
    {type: 'imoji', val: {unicode: 128_512}},
    {type: 'imoji', val: {unicode: '128512'}},
  ],
  [
    {type: 'link', val: {thumbnails: [null, {size: 'smaller', url: {}}]}},
    {type: 'link', val: {thumbnails: [{size: 'smaller'}]}},
  ],
  [{type: 'link', val: 'x'}, {type: 'link'}],
  ['x', undefined],
])('the logo %j is read as %j', (sent, read) => expect(boardLogo(sent)).toEqual(read));

test('invalid texts and people are left out of the data of an event', () => {
  const sent = {eventType: 7, eventInitiator: 'me', resources: [5, {firstName: {}, userId: 'u'}], count: 3};
  expect(componentData(sent)).toEqual({eventType: '7', resources: [{userId: 'u'}], count: 3});
});

test('characters that reverse the reading direction are removed from a file name', () =>
  expect(componentData({filename: 'a\u202Egnp.exe'})).toEqual({filename: 'agnp.exe'}));
