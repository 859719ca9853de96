import {liveLink} from '@/lib/liveLink';
import {until} from '../../../../test/until';
import {History, type PageWish} from './History';

test('stored items are checked again only if the first check got no response', async () => {
  liveLink.opened();
  const responses = [undefined, ['m1']];
  const ask = jest.fn(async () => responses.shift());
  const wish: PageWish = {part: 'around', id: 'm1'};
  const history: History = new History(ask, () => void history.check(wish));
  await history.check(wish);
  expect(ask).toHaveBeenCalledTimes(1);
  await until(() => ask.mock.calls.length === 2);
  await history.check(wish);
  expect(ask).toHaveBeenCalledTimes(2);
  history.close();
  liveLink.closed();
});
