import {createRef} from 'react';
import {act, fireEvent, render, screen} from '@testing-library/react-native';
import {BottomUpModal} from './BottomUpModal';
import {Boundary, ScreenBoundary} from './Boundary';
import {Text} from './Text';

const Row = ({content}: {content: any}) => <Text>{content}</Text>;

beforeEach(() => jest.spyOn(console, 'error').mockImplementation(() => {}));
afterEach(() => jest.restoreAllMocks());

test('a row that throws is replaced by a notice until it gets valid content', () => {
  const list = (second: unknown) => (
    <>
      <Boundary>
        <Row content="First" />
      </Boundary>
      <Boundary>
        <Row content={second} />
      </Boundary>
    </>
  );
  const {rerender} = render(list({not: 'a text'}));
  expect(screen.getByText('First')).toBeTruthy();
  expect(screen.getByText("This message can't be shown")).toBeTruthy();
  rerender(list('Second'));
  expect(screen.getByText('Second')).toBeTruthy();
  expect(screen.queryByText("This message can't be shown")).toBeNull();
});

test('a screen that throws shows a button that leads back', () => {
  const goBack = jest.fn();
  render(
    <ScreenBoundary onBack={goBack}>
      <Row content={{}} />
    </ScreenBoundary>,
  );
  fireEvent.press(screen.getByRole('button', {name: 'Go back'}));
  expect(goBack).toHaveBeenCalled();
});

test("a sheet that throws doesn't affect the screen below it", () => {
  const sheet = createRef<BottomUpModal>();
  render(
    <>
      <Text>Screen</Text>
      <BottomUpModal ref={sheet}>
        <Row content={{}} />
      </BottomUpModal>
    </>,
  );
  act(() => sheet.current!.open());
  expect(screen.getByText('Screen')).toBeTruthy();
  expect(screen.getByText("This panel can't be shown")).toBeTruthy();
});
