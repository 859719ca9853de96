import {fireEvent, render, screen} from '@testing-library/react-native';
import {ScrollView} from 'react-native';
import {Provider} from 'react-redux';
import {store} from '@/store/store';
import {DayPagerCalendar} from './DayPagerCalendar';

test('the same day stays in view when an Android phone is turned', () => {
  const dateChanged = jest.fn();
  const none = () => {};
  render(
    <Provider store={store}>
      <DayPagerCalendar
        base={{day: '2026-05-20'}}
        tasks={[]}
        type={false}
        eventTapped={none}
        getEvents={none}
        dateChanged={dateChanged}
        todayTapped={none}
        pagesTouched={none}
      />
    </Provider>,
  );
  const days = screen.UNSAFE_getAllByType(ScrollView).find(({props}) => props.testID === 'days')!;
  const count = days.props.children.length;
  // Android scrolls before it has laid out the days with their new width, and can't scroll past the last one.
  let laidOutWidth = 360;
  let position = 0;
  days.instance.scrollTo = ({x}: {x: number}) => void (position = Math.min(x, (count - 1) * laidOutWidth));
  for (const width of [360, 740]) {
    fireEvent(days, 'layout', {nativeEvent: {layout: {width, height: 300}}});
    laidOutWidth = width;
    fireEvent(days, 'contentSizeChange', count * width, 300);
    expect(position).toBe(30 * width);
  }
  // The height changes with the meetings that last all day. This must not interrupt a swipe.
  position = 1;
  fireEvent(days, 'contentSizeChange', count * 740, 200);
  expect(position).toBe(1);
});
