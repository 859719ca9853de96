import {fireEvent, render, screen} from '@testing-library/react-native';
import {databaseManager} from '@/database';
import {readDrafts} from '@/database/operations/unsent';
import {profileActions} from '@/store/actions/profile';
import {store} from '@/store/store';
import {signIn} from '../../../../test/signIn';
import {until} from '../../../../test/until';
import {AssistantChatView} from './AssistantChatView';

jest.mock('../home/AssistantHomePanel', () => ({AssistantHomePanel: () => null}));
jest.mock('@/platform/speechRecognition', () => ({}));

test('a half-typed question is still there after the user has left the chat, and after a restart', async () => {
  await signIn('ann');
  const input = () => screen.getByPlaceholderText('Ask anything');
  const open = () => render(<AssistantChatView onHelp={() => {}} />);
  const question = 'Who can help me with';
  open();
  fireEvent.changeText(input(), question);
  screen.unmount();
  open();
  await until(() => input().props.value === question);
  screen.unmount();

  await until(async () => (await readDrafts(databaseManager.active)).length);
  store.dispatch(profileActions.reduxFlush());
  open();
  await until(() => input().props.value === question);
});
