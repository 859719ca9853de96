import {listEndDetector} from './listEndDetector';

test('reaching the end of the list counts once, even if its height changes', () => {
  const isAtEnd = listEndDetector();
  const at = (y: number, length = 2000) =>
    isAtEnd({contentOffset: {y}, contentSize: {height: length}, layoutMeasurement: {height: 700}});
  expect([at(0), at(1000), at(1240), at(1300), at(1250)]).toEqual([false, false, true, false, false]);
  expect([at(1300, 3400), at(2700, 3400), at(2600, 3300)]).toEqual([false, true, false]);
  expect([at(0, 3300), at(2600, 3300)]).toEqual([false, true]);
  // A single jump to the end counts, too, after the list has become longer.
  expect([at(4000, 4700), at(4000, 4700)]).toEqual([true, false]);
});
