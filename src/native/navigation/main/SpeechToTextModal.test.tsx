import {createRef} from 'react';
import {act, fireEvent, render, screen} from '@testing-library/react-native';
import {SpeechToTextModal} from './SpeechToTextModal';

const mockListeners = new Map<string, (event?: any) => void>();
const mockRecognition = {
  start: jest.fn(),
  abort: jest.fn(),
  requestPermissionsAsync: async () => ({granted: true}),
  addListener(event: string, listener: () => void) {
    mockListeners.set(event, listener);
    return {remove: () => mockListeners.delete(event)};
  },
};
jest.mock('expo-speech-recognition', () => ({
  get ExpoSpeechRecognitionModule() {
    return mockRecognition;
  },
}));

const heard = (transcript: string, isFinal = false) =>
  act(() => mockListeners.get('result')!({isFinal, results: [{transcript}]}));

beforeEach(() => {
  jest.useFakeTimers();
  jest.clearAllMocks();
});
afterEach(() => jest.useRealTimers());

function open() {
  const sheet = createRef<SpeechToTextModal>();
  const callback = jest.fn();
  render(<SpeechToTextModal ref={sheet} callback={callback} />);
  act(() => sheet.current!.showModal());
  return callback;
}

test('what was understood is shown while the user speaks, and handed on', async () => {
  const callback = open();
  await act(() => jest.advanceTimersByTimeAsync(520));
  expect(mockRecognition.start).toHaveBeenCalledTimes(1);
  heard('find the');
  heard(''); // a pause takes nothing away
  expect(screen.getByText('find the')).toBeTruthy();
  heard('find the roadmap', true);
  act(() => mockListeners.get('end')!());
  fireEvent.press(screen.getByText('Go'));
  expect(callback).toHaveBeenCalledWith(['find the roadmap']);
  expect(mockListeners.size).toBe(0);
});

test('closed before it began to listen, it never does', async () => {
  open();
  await act(() => jest.advanceTimersByTimeAsync(400));
  fireEvent.press(screen.getByLabelText('Close'));
  await act(() => jest.advanceTimersByTimeAsync(1000));
  expect(mockRecognition.start).not.toHaveBeenCalled();
  expect(mockRecognition.abort).toHaveBeenCalled();
});
