import AsyncStorage from '@react-native-async-storage/async-storage';

/** Stores small strings permanently. They aren't encrypted, so don't store secrets here. */
export const keyValue = {
  /** The stored string, or null. */
  get: (key: string) => AsyncStorage.getItem(key),
  set: (key: string, value: string) => AsyncStorage.setItem(key, value),
  remove: (key: string) => AsyncStorage.removeItem(key),
  /** Returns pairs of key and value, in the order of `keys`. The value of a missing key is null. */
  getMany: (keys: readonly string[]) => AsyncStorage.multiGet(keys),
  setMany: (pairs: [string, string][]) => AsyncStorage.multiSet(pairs),
};
