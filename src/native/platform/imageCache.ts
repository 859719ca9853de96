import {Image} from 'expo-image';

/** Deletes the pictures that image views have cached on the phone. */
export const clearImageCache = () => Image.clearDiskCache();
