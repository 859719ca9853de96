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

test('the recognised text is shown while the user speaks, and passed to the callback', async () => {
  const callback = open();
  await act(() => jest.advanceTimersByTimeAsync(520));
  expect(mockRecognition.start).toHaveBeenCalledTimes(1);
  heard('find the');
  heard(''); // an empty result doesn't remove the text
  expect(screen.getByText('find the')).toBeTruthy();
  heard('find the roadmap', true);
  act(() => mockListeners.get('end')!());
  fireEvent.press(screen.getByText('Go'));
  expect(callback).toHaveBeenCalledWith(['find the roadmap']);
  expect(mockListeners.size).toBe(0);
});

test('the recognition never starts if the sheet is closed before', async () => {
  open();
  await act(() => jest.advanceTimersByTimeAsync(400));
  fireEvent.press(screen.getByLabelText('Close'));
  await act(() => jest.advanceTimersByTimeAsync(1000));
  expect(mockRecognition.start).not.toHaveBeenCalled();
  expect(mockRecognition.abort).toHaveBeenCalled();
});
