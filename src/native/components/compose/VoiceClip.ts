import {getUID} from '@/database/operations';
import {showMicrophoneAlert} from '@/lib/permissionsAlert';
import {openSound, type Sound} from '@/platform/audioPlayer';
import {removeFile} from '@/platform/files';
import {isIOS} from '@/platform/flags';
import {requestPermissions} from '@/platform/permissions';
import {mayRecord, startRecording, type Recording} from '@/platform/recorder';
import {millisToMinutesAndSeconds} from '../message/AudioPlayer';

export interface VoiceClipState {
  isRecording: boolean;
  /** The finished clip that waits to be sent. */
  recordFilePath?: string;
  /** Its length, or how long the recording runs. */
  recordTime: string;
  isPlaying: boolean;
  /** While it plays: how far it is. */
  playedTime?: string;
}

const SECOND_MS = 1000;
const idle: VoiceClipState = {isRecording: false, recordTime: '00:00', isPlaying: false};

/** Asks for the microphone where needed; a lasting refusal tells the user where to allow it. */
export async function allowsMicrophone(): Promise<boolean> {
  if (isIOS && (await mayRecord())) return true;
  const {microphone} = await requestPermissions('microphone');
  if (microphone === 'blocked' || microphone === 'never_ask_again') {
    showMicrophoneAlert();
  }
  // The question of iOS has taken the finger off the button: the next press records.
  return !isIOS && microphone === 'granted';
}

/** Records one voice clip at a time and plays it back. */
export class VoiceClip {
  state = idle;
  private recording?: Recording;
  private sound?: Sound;
  private ticking?: ReturnType<typeof setInterval>;
  /** Counts the steps, so that an answer to an earlier one is dropped. */
  private latest = 0;

  constructor(private readonly onChange: (state: VoiceClipState) => void) {}

  /** The button is held down. */
  async hold() {
    const mine = this.begin();
    if (!(await allowsMicrophone()) || mine !== this.latest) return;
    const recording = await startRecording(`voice_record_${getUID()}.m4a`).catch(() => undefined);
    if (!recording) return;
    if (mine !== this.latest) return discard(recording);
    this.recording = recording;
    const start = Date.now();
    this.change({...idle, isRecording: true});
    this.everySecond(() => this.change({recordTime: millisToMinutesAndSeconds(Date.now() - start)}));
  }

  /** The button is let go; a recording that hasn't begun by now won't be one. */
  async release() {
    const {recording} = this;
    const mine = this.begin();
    if (!recording) return;
    this.recording = undefined;
    const recordFilePath = await recording.stop().catch(() => undefined);
    if (mine !== this.latest) return removeClip(recordFilePath);
    this.change({isRecording: false, recordFilePath});
    if (recordFilePath) await this.openFor(recordFilePath, mine);
  }

  /** A clip that was handed on comes back, and waits to be sent again. */
  takeBack(recordFilePath: string, recordTime: string) {
    const mine = this.begin();
    this.change({...idle, recordFilePath, recordTime});
    void this.openFor(recordFilePath, mine);
  }

  private async openFor(recordFilePath: string, mine: number) {
    const sound = await openSound(recordFilePath, {onChange: this.refresh, onFailure: this.refresh}).catch(
      () => undefined,
    );
    if (mine === this.latest) this.sound = sound;
    else sound?.release();
  }

  playPause = () => {
    if (this.sound?.isPlaying()) this.sound.pause();
    else this.sound?.play();
  };
  pause() {
    if (this.sound?.isPlaying()) this.sound.pause();
  }

  /** The clip has been handed on: its file stays. */
  letGo() {
    this.begin();
    this.sound?.release();
    this.sound = undefined;
    this.change({...idle, recordFilePath: undefined, playedTime: undefined});
  }

  /** Ends whatever runs and throws the clip away. */
  discard() {
    const {recording} = this;
    const {recordFilePath} = this.state;
    this.recording = undefined;
    this.letGo();
    if (recording) void discard(recording);
    void removeClip(recordFilePath);
  }

  private begin() {
    clearInterval(this.ticking);
    return ++this.latest;
  }
  private everySecond(act: () => void) {
    clearInterval(this.ticking);
    this.ticking = setInterval(act, SECOND_MS);
  }
  private change(changes: Partial<VoiceClipState>) {
    this.state = {...this.state, ...changes};
    this.onChange(this.state);
  }

  private refresh = () => {
    const isPlaying = this.sound?.isPlaying() ?? false;
    clearInterval(this.ticking);
    this.change({isPlaying, playedTime: isPlaying ? this.playedTime() : undefined});
    if (isPlaying) this.everySecond(() => this.change({playedTime: this.playedTime()}));
  };
  private playedTime() {
    const position = this.sound?.position() ?? 0;
    return millisToMinutesAndSeconds(position < 1 ? this.sound?.duration() : position);
  }
}

export const removeClip = (path?: string) => (path ? removeFile(path).catch(() => {}) : undefined);
const discard = (recording: Recording) => recording.stop().then(removeClip, () => {});
