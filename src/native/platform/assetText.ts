import {Asset} from 'expo-asset';
import {File} from 'expo-file-system';

/** The text of a file that is packed with the app, named by its `require`. */
export async function assetText(module: number): Promise<string> {
  const {localUri} = await Asset.fromModule(module).downloadAsync();
  if (!localUri) throw new Error('A packed file is missing.');
  return new File(localUri).text();
}
