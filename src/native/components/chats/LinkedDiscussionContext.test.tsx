import {createRef} from 'react';
import {act, render, screen} from '@testing-library/react-native';
import {LinkedDiscussionContext, LinkedRoomDialog} from './LinkedDiscussionContext';

const poc = {boardName: 'R&amp;D', boardType: 'table', tableName: '<img src=x>', resourceTitle: 'Row'};
const room = {type: 'discussion', isObc: true, name: 'a &lt; b', poc};

test.each([
  ['an object', poc],
  ['JSON text', JSON.stringify(poc)],
])('the path of a linked room is shown as plain text if it is %s', (_, path) => {
  const body = createRef<LinkedDiscussionContext>();
  render(<LinkedDiscussionContext ref={body} />);
  act(() => body.current?.inject({...room, poc: path}));
  for (const name of ['a < b', 'R&D', '<img src=x>', 'Row']) screen.getByText(name);
});

test('only linked rooms open the dialog', () => {
  const dialog = createRef<LinkedRoomDialog>();
  render(<LinkedRoomDialog ref={dialog} />);
  act(() => dialog.current?.open({...room, isObc: false}));
  act(() => dialog.current?.open({...room, type: 'groupChat'}));
  expect(screen.queryByLabelText('Close')).toBeNull();
  act(() => dialog.current?.open(room));
  screen.getByLabelText('Close');
});
