import {quickReplyRuns, tidyText} from './quickReplies';

test('tidying a text keeps its lines, with at most one empty line in a row', () => {
  const text = '  Now  in v1.2\r\n \n\n\n- one \n  - a  part\n- two';
  expect(tidyText(text)).toBe('Now in v1.2\n\n- one\n  - a part\n- two');
  const code = '```\nif ready:\n    go()    # now\n\n\n\nwait()\n```';
  expect(tidyText(`So:\n${code}\nor  not`)).toBe(`So:\n${code}\nor not`);
});

const yes = {title: 'Yes. Now', postback: 'a.b', at: 1.5};

test.each([
  ['At 3.30  or\n\n4.30?', ['At 3. 30 or 4.30? ']],
  [`%%${JSON.stringify(yes)}%% or not. Fine.`, ['', yes, ' or not. Fine. ']],
  [`Well. %%${JSON.stringify(yes)}%%`, ['Well.  ', yes, ' ']],
  ['%%{"title": "Half%% a record"}', ['', '{"title": "Half', ' a record"} ']],
  ['  ', []],
])('the answer "%s" is split into texts and choices', (text, runs) => {
  expect(quickReplyRuns(text).map(run => run.choice ?? run.text)).toEqual(runs);
});
