import {act, fireEvent, render, screen} from '@testing-library/react-native';
import {useState} from 'react';
import {FormField} from './FormField';

test('the return key sends the last letter, too, if the phone is busy', () => {
  const send = jest.fn();
  function Form() {
    const [password, setPassword] = useState('');
    return (
      <FormField
        kind="password"
        placeholder="Password"
        value={password}
        onChange={setPassword}
        onSubmit={() => send(password)}
      />
    );
  }
  render(<Form />);
  const field = screen.getByLabelText('Password');
  fireEvent.changeText(field, 'engin');
  act(() => {
    fireEvent.changeText(field, 'engine');
    fireEvent(field, 'submitEditing');
  });
  expect(send.mock.calls).toEqual([['engine']]);
});
