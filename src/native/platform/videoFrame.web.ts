const GIVE_UP_MS = 10000;

/** Returns the URI of a picture of the frame at `timeMs`, or of the last frame if the video is shorter. */
export async function videoFrame(uri: string, timeMs: number): Promise<string> {
  const video = document.createElement('video');
  let giveUp: ReturnType<typeof setTimeout> | undefined;
  const once = (event: string) =>
    new Promise<void>(resolve => video.addEventListener(event, () => resolve(), {once: true}));
  const failed = new Promise<never>((_, reject) => {
    video.addEventListener('error', () => reject(new Error('This video cannot be read.')));
    giveUp = setTimeout(() => reject(new Error('This video takes too long to read.')), GIVE_UP_MS);
  });
  try {
    video.muted = true;
    video.crossOrigin = 'anonymous';
    video.preload = 'auto';
    video.src = uri;
    await Promise.race([once('loadeddata'), failed]);
    const seeked = once('seeked');
    video.currentTime = Math.min(timeMs / 1000, Number.isFinite(video.duration) ? video.duration : 0);
    await Promise.race([seeked, failed]);

    const canvas = document.createElement('canvas');
    canvas.width = video.videoWidth;
    canvas.height = video.videoHeight;
    canvas.getContext('2d')?.drawImage(video, 0, 0);
    return canvas.toDataURL('image/jpeg', 1);
  } finally {
    clearTimeout(giveUp);
    video.removeAttribute('src');
    video.load();
  }
}
