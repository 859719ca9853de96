import {fireEvent, render, screen} from '@testing-library/react-native';
import {useState} from 'react';
import {Dimensions} from 'react-native';
import {nothing} from '@/lib/empty';
import {MonthPages} from './MonthPages';

const built: number[] = [];
function MockCalendar({calendarWidth}: {calendarWidth: number}) {
  useState(() => built.push(calendarWidth));
  return null;
}
jest.mock('react-native-calendars/src/calendar-list', () => MockCalendar);

const COLORS = {text: 'white', background: 'blue'};

test('the calendar is only built again if its width really changes', async () => {
  const width = 1080 / 2.625;
  jest.spyOn(Dimensions, 'get').mockReturnValue({...Dimensions.get('window'), width});
  await render(<MonthPages first="2026-12-28" chosenColors={COLORS} todayColors={COLORS} onDay={nothing} />);
  const measure = (measured: number) =>
    fireEvent(screen.root!, 'layout', {nativeEvent: {layout: {width: measured}}});
  await measure(Math.fround(width)); // Android measures views less precisely than the window
  expect(built).toEqual([width]);
  await measure(800);
  expect(built).toEqual([width, 800]);
});
