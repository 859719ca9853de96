import type {Sound, SoundOptions} from './audioPlayer';
import {fileUri} from './files';

export type {Sound, SoundOptions} from './audioPlayer';

export const isAddress = (path: string) => /^(https?|blob|data|content):/i.test(path);

const FAR_AWAY_S = 1e7;

/** Opens a stored file or a URL. The returned sound may still be loading. */
export async function openSound(
  path: string,
  {startAt = 0, onChange, onFailure}: SoundOptions,
): Promise<Sound> {
  const media = new Audio(isAddress(path) ? path : await fileUri(path));
  if (startAt) media.currentTime = startAt / 1000;
  media.onerror = onFailure;
  media.onplaying = media.onpause = media.onended = onChange;
  media.onloadedmetadata = () => {
    // The browser's own recordings don't contain their length. It is found out by seeking to the end.
    if (media.duration === Infinity) media.currentTime = FAR_AWAY_S;
  };
  media.ondurationchange = () => {
    if (media.duration < media.currentTime + 1 && media.paused) media.currentTime = 0;
  };
  return {
    isPlaying: () => !media.paused && !media.ended,
    position: () => media.currentTime * 1000,
    duration: () => (Number.isFinite(media.duration) ? media.duration * 1000 : 0),
    play: () => void media.play().catch(() => media.src && onFailure()),
    pause: () => media.pause(),
    seek: target => void (media.currentTime = target / 1000),
    release() {
      media.onerror = media.onplaying = media.onpause = media.onended = null;
      media.pause();
      media.removeAttribute('src');
    },
  };
}
