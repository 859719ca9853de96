import {getThumbnailAsync} from 'expo-video-thumbnails';

/** The address of a picture of one frame; of the first frame when the video is shorter than the time asked for. */
export async function videoFrame(uri: string, timeMs: number): Promise<string> {
  const frameAt = async (time: number) => (await getThumbnailAsync(uri, {time, quality: 1})).uri;
  return frameAt(timeMs).catch(() => frameAt(0));
}
