import {Dimensions} from 'react-native';

/** The size of the app's window in layout units, now. */
export const windowSize = () => Dimensions.get('window');
