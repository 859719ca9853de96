import {render, screen} from '@testing-library/react-native';
import {Provider} from 'react-redux';
import {store} from '@/store/store';
import {changeTimeZone} from '../../../../../test/timeZone';
import {TaskHit} from './TaskHit';

jest.mock('../MarkedText', () => ({MarkedText: () => null}));

test.each([
  ['America/New_York', '2027-01-05', 'Tue, Jan 5'],
  ['America/New_York', '2027-01-06T00:00:00.001Z', 'Tue, Jan 5'], // 7 p.m. in New York
  ['Pacific/Auckland', '2027-01-05', 'Tue, Jan 5'],
])('in %s, a task due %s shows %s', async (zone, due, text) => {
  changeTimeZone(zone);
  const hit = {type: 'task', id: 't', title: 'Call Ben', dOn: Date.parse(due)};
  await render(
    <Provider store={store}>
      <TaskHit hit={hit as any} found={{users: new Map()} as any} open={{} as any} />
    </Provider>,
  );
  expect(screen.getByText(text)).toBeTruthy();
});
