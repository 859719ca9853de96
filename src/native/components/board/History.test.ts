import {socketState} from '@/lib/socketState';
import {until} from '../../../../test/until';
import {History, type PageRequest} from './History';

test('stored items are checked again only if the first check got no response', async () => {
  socketState.opened();
  const responses = [undefined, ['m1']];
  const ask = jest.fn(async () => responses.shift());
  const request: PageRequest = {part: 'around', id: 'm1'};
  const history: History = new History(ask, () => void history.check(request));
  await history.check(request);
  expect(ask).toHaveBeenCalledTimes(1);
  await until(() => ask.mock.calls.length === 2);
  await history.check(request);
  expect(ask).toHaveBeenCalledTimes(2);
  history.close();
  socketState.closed();
});
