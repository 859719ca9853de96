import {quickReplyRuns, tidyText} from './quickReplies';

test('tidying a text keeps its lines, with one empty one at most between them', () => {
  expect(tidyText('  Now  in v1.2\r\n \n\n\n- one \n- two')).toBe('Now in v1.2\n\n- one\n- two');
});

const yes = {title: 'Yes. Now', postback: 'a.b', at: 1.5};

test.each([
  ['At 3.30  or\n\n4.30?', ['At 3. 30 or 4.30? ']],
  [`%%${JSON.stringify(yes)}%% or not. Fine.`, ['', yes, ' or not. Fine. ']],
  [`Well. %%${JSON.stringify(yes)}%%`, ['Well.  ', yes, ' ']],
  ['%%{"title": "Half%% a record"}', ['', '{"title": "Half', ' a record"} ']],
  ['  ', []],
])('%s', (text, runs) => {
  expect(quickReplyRuns(text).map(run => run.choice ?? run.text)).toEqual(runs);
});
