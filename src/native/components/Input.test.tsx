import {render} from '@testing-library/react-native';
import {PhoneTextField} from '../../../test/phoneTextField';
import {Input} from './Input';

jest.unmock('react-native/Libraries/Components/TextInput/TextInput');
jest.mock(
  'react-native/Libraries/Components/TextInput/RCTMultilineTextInputNativeComponent',
  () => jest.requireActual('../../../test/phoneTextField').nativeComponent,
);

test('on iPhones, a description of several lines gets the height of a text that arrives later', () => {
  const {rerender} = render(<Input multiline value="A short start…" />);
  const field = PhoneTextField.mounted!;
  rerender(<Input multiline value="The whole text" />);
  expect(field.measured).toBe('The whole text');
});
