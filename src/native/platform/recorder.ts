import {
  AudioModule,
  AudioQuality,
  getRecordingPermissionsAsync,
  IOSOutputFormat,
  type AudioRecorder,
} from 'expo-audio';
import {beginRecording, endRecording} from './audioSession';
import {moveFile, outgoingFolder, plainPath, removeFile} from './files';
import {isIOS} from './flags';

/** A running recording. */
export interface Recording {
  /** Returns false if the system has paused the recording, for example because of a phone call. */
  isRunning(): boolean;
  /** Ends the recording and returns the path of its file. */
  stop(): Promise<string>;
}

const format = {
  extension: '.m4a',
  bitRate: 256_000,
  numberOfChannels: 2,
  sampleRate: 44_100,
  ...(isIOS
    ? {outputFormat: IOSOutputFormat.MPEG4AAC, audioQuality: AudioQuality.MAX}
    : {outputFormat: 'mpeg4', audioEncoder: 'aac'}),
};

/** Android creates a broken file for a shorter recording, without an error. */
const SHORTEST_MS = 500;

/** Whether the user has already allowed the microphone. */
export const mayRecord = async () => (await getRecordingPermissionsAsync()).granted;

export async function startRecording(fileName: string): Promise<Recording> {
  let recorder: AudioRecorder | undefined;
  const finish = () => {
    recorder?.release();
    return endRecording();
  };
  let startedAt: number;
  try {
    await beginRecording();
    recorder = new AudioModule.AudioRecorder(format);
    await recorder.prepareToRecordAsync();
    recorder.record();
    startedAt = Date.now();
  } catch (failure) {
    await finish();
    throw failure;
  }
  return {
    isRunning: () => recorder.isRecording,
    async stop() {
      try {
        const isTooShort = Date.now() - startedAt < SHORTEST_MS;
        await recorder.stop();
        const recorded = plainPath(recorder.uri ?? '');
        if (isTooShort) {
          await removeFile(recorded);
          throw new Error('The recording is too short.');
        }
        const path = `${outgoingFolder}/${fileName}`;
        await moveFile(recorded, path);
        return path;
      } finally {
        await finish();
      }
    },
  };
}
