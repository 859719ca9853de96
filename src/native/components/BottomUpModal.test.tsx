import {act, render, screen} from '@testing-library/react-native';
import {createRef} from 'react';
import {Text} from 'react-native';
import {BottomUpModal} from './BottomUpModal';
import {BottomUpModalShare} from './BottomUpModalShare';

test('a sheet shows its content while it is open', () => {
  const sheet = createRef<BottomUpModal>();
  const onHidden = jest.fn();
  render(
    <BottomUpModal ref={sheet} onHidden={onHidden}>
      <Text>Inside</Text>
    </BottomUpModal>,
  );
  expect(screen.queryByText('Inside')).toBeNull();
  act(() => sheet.current?.open());
  screen.getByText('Inside');
  act(() => sheet.current?.closeBottomDrawer());
  expect(screen.queryByText('Inside')).toBeNull();
  act(() => sheet.current?.close());
  expect(onHidden).toHaveBeenCalledTimes(1);
});

test('BottomUpModalShare calls the callbacks of open and close after its state has changed', () => {
  const sheet = createRef<BottomUpModalShare>();
  const dismissed = jest.fn();
  const seen: boolean[] = [];
  const look = () => seen.push(sheet.current!.state.openBottomDrawer);
  render(<BottomUpModalShare ref={sheet} onDismissSheet={dismissed} />);
  act(() => sheet.current?.open(look));
  act(() => sheet.current?.close(look));
  expect(seen).toEqual([true, false]);
  expect(dismissed).not.toHaveBeenCalled();
});
