import {Platform} from 'react-native';

export const isIOS = Platform.OS === 'ios';
export const isAndroid = Platform.OS === 'android';
/** The browser build is for development and tests. */
export const isWeb = Platform.OS === 'web';
