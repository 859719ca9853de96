import {render, screen} from '@testing-library/react-native';
import {SlotChoice} from './SlotChoice';

test('the chosen time is still selected after the meeting request has loaded again', () => {
  const slots = () => [10, 20].map(start => ({start: start * 3600_000, end: (start + 1) * 3600_000}));
  render(<SlotChoice slots={slots()} chosen={slots()[1]} onChoose={() => {}} />);
  const areChosen = screen
    .getAllByRole('button')
    .map(({props}) => props['aria-selected'] ?? props.accessibilityState?.selected);
  expect(areChosen).toEqual([false, true]);
});
