import {createRef} from 'react';
import {render, screen} from '@testing-library/react-native';
import {MediaPage} from './MediaPage';

jest.mock('@/platform/DocumentPage', () => ({DocumentPage: 'DocumentPage'}));
jest.mock('@/components/message/useFileAddress', () => ({useFileAddress: (path: string) => path}));
jest.mock('@/components/message/AudioMessagePlayer', () => ({}));
jest.mock('./VideoPage', () => ({}));

const nothing = () => {};
function isShownHere(path: string) {
  const item = {
    componentId: 'c',
    componentType: 'attachment',
    filename: 'Plan.pdf',
    messageId: 'm',
    thumbnailURL: '',
  };
  render(
    <MediaPage
      item={item}
      file={{path}}
      player={createRef()}
      isSelected
      onZoom={nothing}
      onRetry={nothing}
      playPauseClick={nothing}
      sliderSeek={nothing}
    />,
  );
  return screen.UNSAFE_queryAllByType('DocumentPage' as never).length > 0;
}

test("the gallery shows a document on iOS, but doesn't open an HTML file", () => {
  expect(isShownHere('/media/1.pdf')).toBe(true);
  expect(isShownHere('/media/1.html')).toBe(false);
  expect(screen.getByRole('button', {name: 'Plan.pdf'})).toBeTruthy();
});
