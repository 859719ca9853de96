import {getThumbnailAsync} from 'expo-video-thumbnails';

/** Returns the URI of a picture of the frame at `timeMs`, or of the first frame if the video is shorter. */
export async function videoFrame(uri: string, timeMs: number): Promise<string> {
  const frameAt = async (time: number) => (await getThumbnailAsync(uri, {time, quality: 1})).uri;
  return frameAt(timeMs).catch(() => frameAt(0));
}
