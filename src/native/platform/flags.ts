import {Platform} from 'react-native';

export const isIOS = Platform.OS === 'ios';
export const isAndroid = Platform.OS === 'android';
/** Whether this is the browser build, which is only for development and tests. */
export const isWeb = Platform.OS === 'web';
