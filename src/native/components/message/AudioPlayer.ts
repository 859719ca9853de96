import {roundHalfUp} from '@/lib/dates';
import {openSound, type Sound} from '@/platform/audioPlayer';

/** The state names the button to show next: "Pause" while sound plays. Times are in milliseconds. */
export type PlayerState = 'Play' | 'Pause' | 'loading' | 'default';
export type PlayerCallback = (
  state?: PlayerState,
  isPlaying?: boolean | 0,
  fraction?: number,
  currentTime?: number,
  duration?: number,
) => void;

const PROGRESS_MS = 100;
/** While the player moves, it still reports where it was. */
const HELD_BACK_AFTER_SEEK_MS = 100;
const BEFORE_NEXT_SOUND_MS = 500;

/** Minutes and seconds with two digits each. */
export function millisToMinutesAndSeconds(ms?: number): string {
  const seconds = roundHalfUp(Math.max(ms || 0, 0) / 1000);
  const twoDigits = (value: number) => String(value).padStart(2, '0');
  return `${twoDigits(Math.floor(seconds / 60))}:${twoDigits(seconds % 60)}`;
}

/** Plays one sound at a time for all the audio that a screen shows. */
export class AudioPlayer {
  player?: Sound;
  playerCB?: PlayerCallback;
  mediaUrl = '';
  lastSeek = 0;
  _progressInterval?: ReturnType<typeof setInterval>;
  /** The one load or toggle that is about to happen, and how to tell its control that it won't. */
  private pending?: {timer: ReturnType<typeof setTimeout>; giveUp: () => void};
  /** Counts the loads, so that a sound that comes too late is dropped. */
  private load = 0;
  private isLoading = false;

  /**
   * What a control's button does: pauses the sound that plays, resumes it, or plays another one in its place. With
   * `keepsPlace` the other one stays where it was paused instead of going back to its start.
   */
  playPause(address: string, callback?: PlayerCallback, {keepsPlace = false} = {}) {
    this.cancelPending();
    // The same file in another message has controls of its own.
    const isCurrent = !!this.player && address === this.mediaUrl && callback === this.playerCB;
    if (this.isPlayingAudio()) {
      this.pauseAudio();
      if (isCurrent) return;
      if (!keepsPlace) this.stop();
    } else if (isCurrent) {
      return this.soon(() => this._playPause(), this._updateState);
    } else {
      this.stop();
    }
    this.soon(
      () => void this._reloadPlayer(address, callback),
      () => callback?.('Play', false, 0, 0, 0),
    );
  }

  async _reloadPlayer(mediaUrl: string, playerCB?: PlayerCallback): Promise<void> {
    this.cancelPending();
    this.release();
    this.mediaUrl = mediaUrl;
    this.playerCB = playerCB;
    if (!mediaUrl) return;
    const mine = this.load;
    this.isLoading = true;
    playerCB?.('loading', 0, 0);
    const isLatest = () => mine === this.load;
    const fail = () => {
      if (isLatest()) this.stop();
    };
    try {
      const player = await openSound(mediaUrl, {
        onFailure: fail,
        onChange: () => isLatest() && this._updateState(),
      });
      if (!isLatest()) return player.release();
      this.player = player;
      this.play();
    } catch {
      fail();
    }
  }

  play() {
    if (!this.player) return;
    this.watchProgress();
    this.player.play();
  }
  pause() {
    this.player?.pause();
  }
  pauseAudio() {
    if (this.isPlayingAudio()) this.pause();
  }
  _playPause() {
    if (this.isPlayingAudio()) this.pause();
    else this.play();
  }

  /** The same file is loaded anew when it is asked for again. */
  stop() {
    this.cancelPending();
    if (!this.player && !this.isLoading) return;
    const duration = this.player?.duration() ?? 0;
    this.release();
    this.playerCB?.('Play', false, 0, 0, duration);
  }
  destroy() {
    this.cancelPending();
    this.release();
  }

  _updateState = () => {
    const isPlaying = this.isPlayingAudio();
    if (isPlaying) this.isLoading = false;
    if (!isPlaying) clearInterval(this._progressInterval);
    this.report(isPlaying ? 'Pause' : 'Play', isPlaying);
  };

  seek(fraction: number) {
    this.lastSeek = Date.now();
    this.player?.seek(fraction * this.player.duration());
  }
  _seek = (fraction: number) => this.seek(fraction);

  isPlayingAudio = () => this.player?.isPlaying() ?? false;
  getFilePath = () => this.mediaUrl;
  millisToMinutesAndSeconds = millisToMinutesAndSeconds;

  private report(state: PlayerState, isPlaying: boolean) {
    const current = this.player?.position() ?? 0;
    const duration = this.player?.duration() ?? 0;
    const fraction = duration > 0 ? roundHalfUp((Math.max(current, 0) / duration) * 1000) / 1000 : 0;
    this.playerCB?.(state, isPlaying, fraction, current, duration);
  }

  private watchProgress() {
    clearInterval(this._progressInterval);
    this._progressInterval = setInterval(() => {
      if (this.isPlayingAudio() && Date.now() - this.lastSeek > HELD_BACK_AFTER_SEEK_MS) {
        this.report('default', false);
      }
    }, PROGRESS_MS);
  }

  private soon(act: () => void, giveUp: () => void) {
    const timer = setTimeout(() => {
      this.pending = undefined;
      act();
    }, BEFORE_NEXT_SOUND_MS);
    this.pending = {timer, giveUp};
  }
  private cancelPending() {
    const {pending} = this;
    this.pending = undefined;
    clearTimeout(pending?.timer);
    pending?.giveUp();
  }

  private release() {
    this.load++;
    this.isLoading = false;
    clearInterval(this._progressInterval);
    this.player?.release();
    this.player = undefined;
  }
}
