import {Asset, requestPermissionsAsync} from 'expo-media-library';
import {fileToHandOut, mimeTypeOf, openFile} from './files';
import {isAndroid} from './flags';

/** What the phone's photo library takes. */
const MEDIA = isAndroid ? /^(image|video|audio)\// : /^(image|video)\//;

/**
 * Adds a picture or video to the phone's photo library, and tells that it did; rejects when the user doesn't allow it. Other
 * files are handed to the phone, where the user decides what becomes of them.
 */
export async function saveFile(path: string, filename?: string): Promise<boolean> {
  if (!MEDIA.test(mimeTypeOf(path) ?? '')) {
    await openFile(path, filename);
    return false;
  }
  const {granted} = await requestPermissionsAsync(true);
  if (!granted) throw new Error('The photo library may not be written.');
  const {uri} = await fileToHandOut(path, filename);
  await Asset.create(uri);
  return true;
}
