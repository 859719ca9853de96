import {render} from '@testing-library/react-native';
import {Provider} from 'react-redux';
import {BotClientService} from '@/store/assistant/BotClientService';
import {store} from '@/store/store';
import {AssistantConversationScreen} from './AssistantConversationScreen';

jest.mock('./chat/AssistantChatView', () => ({AssistantChatView: () => null}));

test('the session stays active if the chat is reopened before the old one has closed', () => {
  const {botClient} = BotClientService;
  jest.spyOn(botClient, 'initiSoketConnection').mockImplementation(() => {});
  const open = () =>
    render(
      <Provider store={store}>
        <AssistantConversationScreen navigation={{addListener: () => () => {}} as never} />
      </Provider>,
    );
  const leaving = open();
  const reopened = open();
  leaving.unmount();
  expect(botClient.sessionActive).toBe(true);
  reopened.unmount();
  expect(botClient.sessionActive).toBe(false);
});
