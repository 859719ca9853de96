import {ImageManipulator, SaveFormat} from 'expo-image-manipulator';
import {fileUri, plainPath} from './files';
import {videoFrame} from './videoFrame';

export interface Thumbnail {
  uri: string;
  /** The path of the same file. */
  path: string;
  width: number;
  height: number;
}

/** Creates a JPEG copy of a picture, resized so that it just covers `box`. The proportions stay the same. */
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
