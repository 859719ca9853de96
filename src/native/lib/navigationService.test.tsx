import {NavigationContainer} from '@react-navigation/native';
import {createStackNavigator} from '@react-navigation/stack';
import {act, render} from '@testing-library/react-native';
import * as navigation from './navigationService';

const Stack = createStackNavigator();
const Screen = () => null;

const open = (name: string, params?: object) => act(() => navigation.navigate(name, params as any));
const opened = () =>
  navigation.navigationRef.current
    ?.getState()
    ?.routes.map(({name, params = {}}) =>
      [name, ...Object.values(params).map(value => (typeof value === 'object' ? (value as any).id : value))]
        .filter(part => part !== undefined)
        .join(' '),
    );

beforeEach(() => {
  navigation.isReadyRef.current = false;
  render(
    <NavigationContainer ref={navigation.navigationRef}>
      <Stack.Navigator>
        {['Main', 'Chat', 'Task', 'Editor', 'Comments', 'Reply', 'Preview', 'Meeting_Details'].map(name => (
          <Stack.Screen key={name} name={name} component={Screen} getId={navigation.subjectOf} />
        ))}
      </Stack.Navigator>
    </NavigationContainer>,
  );
});

test('code outside of a screen can navigate once the container is ready', () => {
  open('Chat');
  expect(navigation.getCurrentScreenName()).toBe('Main');
  navigation.isReadyRef.current = true;
  open('Chat');
  expect(navigation.getCurrentScreenData()).toMatchObject({name: 'Chat', params: {}});
  act(() => navigation.navigateAndReset('Chat', {boardId: 'b1'}));
  expect(navigation.getCurrentScreenData()).toMatchObject({name: 'Chat', params: {boardId: 'b1'}});
  expect(navigation.isGoBack()).toBe(false);
});

describe('a screen', () => {
  beforeEach(() => {
    navigation.isReadyRef.current = true;
  });

  test('comes to the top if its item is opened again, and another item opens a second screen', () => {
    open('Chat', {board_id: 'a'});
    open('Chat', {board_id: 'b', contextualBoard: {id: 'around it'}});
    open('Chat', {board_id: 'b'});
    open('Comments', {post: {id: 'p'}, boardId: 'room', members: [{id: 'mira'}]});
    open('Chat', {board_id: 'a', gotoMszId: 'm'});
    open('Comments', {post: {id: 'p'}, boardId: 'room'});
    for (const postId of ['c', 'd', 'c']) open('Reply', {commentData: {postId, boardId: 'room'}});
    expect(opened()).toHaveLength(6);
    act(() => navigation.goBack());
    act(() => navigation.goBack());
    expect(opened()).toEqual(['Main', 'Chat b', 'Chat a m', 'Comments p room']);
    act(() => navigation.goBack());
    expect(navigation.getCurrentScreenData()).toMatchObject({name: 'Chat', params: {board_id: 'a'}});
    act(() => navigation.returnTo('Main'));
    expect(opened()).toEqual(['Main']);
  });

  test("for a new item isn't reused, and editing an item again opens its own editor", () => {
    open('Editor', {isNewTask: true, workspaceId: 'w'});
    open('Editor', {isNewTask: true, workspaceId: 'w'}); // a double tap
    open('Task', {taskId: 't'});
    open('Task', {taskId: 't', task: {id: 'found'}});
    open('Editor', {task: {id: 't'}});
    open('Editor', {task: {}});
    open('Task', {taskId: 'u'});
    open('Editor', {task: {id: 't'}});
    expect(opened()).toEqual(['Main', 'Editor true w', 'Task t found', 'Editor', 'Task u', 'Editor t']);

    // The form of the task "t" is saved while a chat covers it. The form and the details of this task close,
    // and the chat stays open.
    const [editor] = navigation.navigationRef.current!.getState().routes.slice(-1);
    open('Chat', {board_id: 'a'});
    const showResult = jest.fn();
    act(() => navigation.finish({navigation: {isFocused: () => false}, route: editor}, showResult));
    expect(opened()).toEqual(['Main', 'Editor true w', 'Editor', 'Task u', 'Chat a']);
    expect(showResult).not.toHaveBeenCalled();
    const [, made, left] = navigation.navigationRef.current!.getState().routes;
    act(() => navigation.replaceScreen(made, 'Task', {taskId: 'made'}));
    act(() => navigation.closeScreen(left));
    act(() => navigation.replaceScreen(left, 'Task', {taskId: 'late'}));
    expect(opened()).toEqual(['Main', 'Task made', 'Task u', 'Chat a']);
  });

  test("with a media preview isn't replaced by a preview of other files", () => {
    open('Preview', {boardDataId: 'b', mediaId: '/1.jpg'});
    open('Preview', {boardDataId: 'a', mediaId: '/2.jpg'});
    open('Preview', {boardDataId: 'a', mediaId: '/2.jpg'}); // a double tap
    expect(opened()).toEqual(['Main', 'Preview b /1.jpg', 'Preview a /2.jpg']);
  });

  test("is replaced by a notification's screen if the user has only read it", () => {
    const tap = (name: string, params: object) => {
      const before = navigation.getCurrentScreenData();
      act(() => navigation.openInPlace(() => navigation.navigate(name, params)));
      const screen = navigation.getCurrentScreenData()!;
      if (name === 'Chat' && screen.key !== before?.key) {
        navigation.mayGiveWay(screen, () => !!screen.params?.hasText);
      }
      return opened()!.slice(1);
    };
    const a = {board_id: 'a'};
    expect(tap('Chat', a)).toEqual(['Chat a']);
    expect(tap('Chat', {board_id: 'b', hasText: true})).toEqual(['Chat b true']);
    expect(tap('Chat', a)).toEqual(['Chat b true', 'Chat a']);
    expect(tap('Meeting_Details', {eventId: 'e'})).toEqual(['Chat b true', 'Meeting_Details e']);
    expect(tap('Chat', a)).toEqual(['Chat b true', 'Chat a']);
    expect(tap('Chat', a)).toEqual(['Chat b true', 'Chat a']);
    expect(tap('Chat', {board_id: 'b'})).toEqual(['Chat b']);
    open('Meeting_Details', {eventId: 'e'}); // opened by the user, not by a notification
    expect(tap('Chat', a)).toEqual(['Chat b', 'Meeting_Details e', 'Chat a']);
  });
});
