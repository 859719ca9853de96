import {Asset, requestPermissionsAsync} from 'expo-media-library';
import {fileUri} from './files';

/** Adds a picture or video to the phone's photo library; rejects when the user doesn't allow it. */
export async function saveToPhotos(path: string): Promise<void> {
  const {granted} = await requestPermissionsAsync(true);
  if (!granted) throw new Error('The photo library may not be written.');
  await Asset.create(await fileUri(path));
}
