import {Asset, requestPermissionsAsync} from 'expo-media-library';
import {chooseDestination} from './destination';
import {lastStep} from './filePaths';
import {fileToHandOut, mimeTypeOf, openFile} from './files';
import {isAndroid} from './flags';

/** What the phone's photo library takes. */
const MEDIA = isAndroid ? /^(image|video|audio)\// : /^(image|video)\//;

/** What no app on the phone opens goes into a folder that the user chooses. */
async function handOut(path: string, filename?: string): Promise<boolean> {
  try {
    await openFile(path, filename);
    return false;
  } catch {
    const place = await chooseDestination();
    await place?.add(path, filename || lastStep(path));
    return !!place;
  }
}

/**
 * Adds a picture or video to the phone's photo library, and tells that it did; rejects when the user doesn't allow it. Other
 * files are handed to the phone, where the user decides what becomes of them.
 */
export async function saveFile(path: string, filename?: string): Promise<boolean> {
  if (!MEDIA.test(mimeTypeOf(path) ?? '')) return handOut(path, filename);
  const {granted} = await requestPermissionsAsync(true);
  if (!granted) throw new Error('The photo library may not be written.');
  const {uri} = await fileToHandOut(path, filename);
  await Asset.create(uri);
  return true;
}
