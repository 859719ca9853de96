import {AppState} from 'react-native';
import {act, fireEvent, render, screen} from '@testing-library/react-native';
import type {VideoSurfaceProps} from '@/platform/VideoSurface';
import {OverlayVideoPlayer, playerTime} from './OverlayVideoPlayer';

const mockSeek = jest.fn();
let mockVideo: VideoSurfaceProps;
jest.mock('@/platform/VideoSurface', () => {
  const {Component} = require('react');
  return {
    VideoSurface: class extends Component {
      seek = mockSeek;
      render() {
        mockVideo = this.props;
        return null;
      }
    },
  };
});

const press = (name: string) => fireEvent.press(screen.getByRole('button', {name}));
const open = (props = {}) => render(<OverlayVideoPlayer source={{uri: 'a.mp4'}} {...props} />);

test.each([
  [0, '00:00'],
  [12.9, '00:12'],
  [3725, '02:05'],
])('%s seconds are shown as %s', (seconds, shown) => expect(playerTime(seconds)).toBe(shown));

test('a video that has ended starts again from the beginning', () => {
  open();
  press('Play');
  expect(mockVideo.isPaused).toBe(false);
  act(() => mockVideo.onLoad(65));
  act(() => mockVideo.onProgress(65));
  screen.getByText('01:05/01:05');
  act(() => mockVideo.onEnd());
  expect(mockVideo.isPaused).toBe(true);
  press('Play');
  expect(mockSeek).toHaveBeenLastCalledWith(0);
  expect(mockVideo.isPaused).toBe(false);
  screen.getByText('00:00/01:05');
});

test('after a video has ended, going back 10 seconds continues from there', () => {
  open({showSeeking10SecondsButton: true});
  act(() => mockVideo.onLoad(65));
  act(() => mockVideo.onProgress(65));
  act(() => mockVideo.onEnd());
  press('Forward 10 seconds');
  press('Back 10 seconds');
  press('Play');
  expect(mockSeek).toHaveBeenLastCalledWith(55);
});

test('leaving the app pauses the video, unless it may play in the background', () => {
  let change = (_state: string) => {};
  jest.spyOn(AppState, 'addEventListener').mockImplementation((_, listener) => {
    change = listener as typeof change;
    return {remove: () => {}} as never;
  });
  const {rerender} = open({autoPlay: true, playInBackground: true});
  act(() => change('background'));
  expect(mockVideo.isPaused).toBe(false);
  rerender(<OverlayVideoPlayer source={{uri: 'a.mp4'}} />);
  act(() => change('active'));
  expect(mockVideo.isPaused).toBe(true);
});

test('the panels change speed and volume, and "Unmute" sets a volume of 0 to 1', () => {
  open({showHeader: true, showSettingButton: true, showMuteButton: true});
  press('Settings');
  press('Speed');
  press('Fast');
  expect(mockVideo.rate).toBe(4);
  press('Back');
  press('Sound');
  fireEvent(screen.getByLabelText('Volume'), 'slidingComplete', 0);
  expect(mockVideo).toMatchObject({volume: 0, isMuted: true});
  press('Close');
  press('Unmute');
  expect(mockVideo).toMatchObject({volume: 1, isMuted: false});
});

test('the playlist opens when a video ends, and a tap plays an entry', () => {
  open({playList: [{url: 'a.mp4', title: 'One'}, {url: 'b.mp4', title: 'Two'}], showHeader: true}); // prettier-ignore
  act(() => mockVideo.onEnd());
  press('Two');
  expect(mockVideo).toMatchObject({uri: 'b.mp4', isPaused: false});
  screen.getByText('Two');
  act(() => mockVideo.onError());
  screen.getByText('Error when load video');
});

test('the player gets a new size when the phone is turned', () => {
  const {rerender} = open({style: {width: 360, height: 580}});
  rerender(<OverlayVideoPlayer source={{uri: 'a.mp4'}} style={{width: 780, height: 140}} />);
  expect(screen.root).toHaveStyle({width: 780, height: 140});
});
