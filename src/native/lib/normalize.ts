import {PixelRatio} from 'react-native';
import {isIOS} from '@/platform/flags';
import {windowSize} from '@/platform/windowSize';
import {roundHalfUp} from './dates';

/** The width of the phone that the screens are designed for. */
const DESIGN_WIDTH = 375;

const {width, height} = windowSize();
const scale = Math.min(width, height) / DESIGN_WIDTH;

/** A designed size in proportion to this phone, on whole layout units. */
export function normalize(size: number): number {
  const ratio = PixelRatio.get();
  const snapped = roundHalfUp(size * scale * ratio) / ratio;
  return (isIOS ? roundHalfUp(snapped) : Math.ceil(snapped)) + 0; // + 0: never -0
}
