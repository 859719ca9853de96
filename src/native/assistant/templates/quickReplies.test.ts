import {quickReplyRuns} from './quickReplies';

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
