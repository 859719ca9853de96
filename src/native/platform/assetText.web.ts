import {Asset} from 'expo-asset';

/** The text of a file that is packed with the app, named by its `require`. */
export const assetText = async (module: number): Promise<string> =>
  (await fetch(Asset.fromModule(module).uri)).text();
