import {Dimensions} from 'react-native';

/** The largest phones are about this wide; a desktop window must not blow up every text. */
const WIDEST_PHONE = 430;

/** The size of the app's window in layout units, now, as if it were held by a phone. */
export function windowSize() {
  const {width, height} = Dimensions.get('window');
  return {width: Math.min(width, WIDEST_PHONE), height};
}
