import {Image} from 'expo-image';

/** Removes the pictures that image views have kept on the phone. */
export const clearImageCache = () => Image.clearDiskCache();
