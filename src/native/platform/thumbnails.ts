import {ImageManipulator, SaveFormat} from 'expo-image-manipulator';
import {fileUri, plainPath} from './files';
import {videoFrame} from './videoFrame';

export interface Thumbnail {
  uri: string;
  /** The same file as a plain path. */
  path: string;
  width: number;
  height: number;
}

/** Makes a JPEG copy that just covers the box, in the picture's own proportions. */
export async function pictureThumbnail(
  uri: string,
  box: {width: number; height: number},
): Promise<Thumbnail> {
  const original = await ImageManipulator.manipulate(await fileUri(uri)).renderAsync();
  const scale = Math.max(box.width / original.width, box.height / original.height);
  const resized = await ImageManipulator.manipulate(original)
    .resize({width: Math.round(original.width * scale), height: Math.round(original.height * scale)})
    .renderAsync();
  const saved = await resized.saveAsync({format: SaveFormat.JPEG, compress: 1});
  return {
    uri: saved.uri,
    path: plainPath(saved.uri),
    width: saved.width,
    height: saved.height,
  };
}

export async function videoThumbnail(
  uri: string,
  box: {width: number; height: number},
  timeMs: number,
): Promise<Thumbnail> {
  return pictureThumbnail(await videoFrame(await fileUri(uri), timeMs), box);
}
