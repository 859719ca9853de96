import {Asset} from 'expo-asset';
import {File} from 'expo-file-system';

/** Returns the text of a file that is bundled with the app. `module` is the result of its `require`. */
export async function assetText(module: number): Promise<string> {
  const {localUri} = await Asset.fromModule(module).downloadAsync();
  if (!localUri) throw new Error('A packed file is missing.');
  return new File(localUri).text();
}
