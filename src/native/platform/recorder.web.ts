import {keepFile, outgoingFolder} from './files.web';
import type {Recording} from './recorder';

export type {Recording} from './recorder';

const KINDS = ['audio/mp4', 'audio/webm'];

/** Always true, because the browser itself asks for the permission when a recording starts. */
export const mayRecord = async () => true;

export async function startRecording(fileName: string): Promise<Recording> {
  const stream = await navigator.mediaDevices.getUserMedia({audio: true});
  const recorder = new MediaRecorder(stream, {
    mimeType: KINDS.find(kind => MediaRecorder.isTypeSupported(kind)),
    audioBitsPerSecond: 256_000,
  });
  const recorded = new Promise<Blob>(resolve => {
    recorder.ondataavailable = ({data}) => resolve(data);
  });
  recorder.start();
  return {
    isRunning: () => recorder.state === 'recording',
    async stop() {
      recorder.stop();
      const sound = await recorded;
      stream.getTracks().forEach(track => track.stop());
      const path = `${outgoingFolder}/${fileName}`;
      await keepFile(path, sound);
      return path;
    },
  };
}
