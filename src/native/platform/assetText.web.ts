import {Asset} from 'expo-asset';

/** Returns the text of a file that is bundled with the app. `module` is the result of its `require`. */
export const assetText = async (module: number): Promise<string> =>
  (await fetch(Asset.fromModule(module).uri)).text();
