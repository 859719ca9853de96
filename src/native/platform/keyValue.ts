import AsyncStorage from '@react-native-async-storage/async-storage';

/** Small texts that outlive the app, by key. Nothing secret: they are stored in the clear. */
export const keyValue = {
  /** The stored text, or null. */
  get: (key: string) => AsyncStorage.getItem(key),
  set: (key: string, value: string) => AsyncStorage.setItem(key, value),
  remove: (key: string) => AsyncStorage.removeItem(key),
  /** Pairs in the order of the keys; null stands for a key that is not stored. */
  getMany: (keys: readonly string[]) => AsyncStorage.multiGet(keys),
  setMany: (pairs: [string, string][]) => AsyncStorage.multiSet(pairs),
};
