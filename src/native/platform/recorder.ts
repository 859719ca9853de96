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

/** A recording that runs. */
export interface Recording {
  /** Ends it and gives the path of its file. */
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

/** Android leaves a broken file of a shorter one, and says nothing. */
const SHORTEST_MS = 500;

/** Whether the microphone may be used without asking the user. */
export const mayRecord = async () => (await getRecordingPermissionsAsync()).granted;

/** Begins to record what the microphone hears into a file with this name. */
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
