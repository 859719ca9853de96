import {fireEvent, render, screen} from '@testing-library/react-native';
import {ChoiceList} from './ChoiceList';

test('the user can untick somebody whom they had found by a search', () => {
  const onChange = jest.fn();
  const list = (chosen: string[]) => (
    <ChoiceList
      entries={['Mira']}
      keyOf={name => name}
      namesOf={name => [name]}
      chosen={chosen}
      onChange={onChange}
      picture={() => null}
      onSearch={() => {}}
    />
  );
  render(list(['Nora']));
  fireEvent.press(screen.getByRole('checkbox', {name: 'Nora', checked: true}));
  expect(onChange).toHaveBeenCalledWith([]);
  screen.rerender(list([]));
  screen.getByRole('checkbox', {name: 'Nora', checked: false}); // stays in its place
});
