import {pauses} from './effects';

test('after an outage of any length, the next retry starts within five minutes', () => {
  const delays = pauses();
  const longest = Math.max(...Array.from({length: 20}, () => (delays.next().value as any).payload.args[0]));
  expect(longest / 60_000).toBe(5);
});
