import {t} from '@/i18n';
import {roundHalfUp} from '@/lib/dates';
import {showToast} from '@/lib/toast';
import {openSound, type Sound} from '@/platform/audioPlayer';

/**
 * What a press on the button would do: "Pause" while the sound plays, otherwise "Play". With "default", only
 * the progress has changed. The times that `PlayerCallback` gets are in ms.
 */
export type PlayerState = 'Play' | 'Pause' | 'loading' | 'default';
export type PlayerCallback = (
  state?: PlayerState,
  isPlaying?: boolean | 0,
  fraction?: number,
  currentTime?: number,
  duration?: number,
) => void;

const PROGRESS_MS = 100;
/**
 * For a moment after `seek`, the player still reports its old position. Progress isn't reported meanwhile.
 */
const HELD_BACK_AFTER_SEEK_MS = 100;
const BEFORE_NEXT_SOUND_MS = 500;

/** Formats a duration as minutes and seconds with two digits each. */
export function millisToMinutesAndSeconds(ms?: number): string {
  const seconds = roundHalfUp(Math.max(ms || 0, 0) / 1000);
  const twoDigits = (value: number) => String(value).padStart(2, '0');
  return `${twoDigits(Math.floor(seconds / 60))}:${twoDigits(seconds % 60)}`;
}

/** Plays the audio files of a screen, one at a time. */
export class AudioPlayer {
  player?: Sound;
  playerCB?: PlayerCallback;
  mediaUrl = '';
  lastSeek = 0;
  /** The callback of the play button that was pressed last. */
  private latestButton?: PlayerCallback;
  _progressInterval?: ReturnType<typeof setInterval>;
  /**
   * The sound that starts after `BEFORE_NEXT_SOUND_MS`. If it is cancelled before that, `giveUp` updates its
   * controls.
   */
  private pending?: {timer: ReturnType<typeof setTimeout>; giveUp: () => void};
  /** Number of the latest load. A sound from an older load is released as soon as it is ready. */
  private load = 0;
  private isLoading = false;

  /**
   * Call this when the play button of an audio file is pressed. Pauses or resumes the file, or plays it
   * instead of the current one. With `keepsPlace` the current file keeps its position instead of going back
   * to its start. Returns a function to call when the button disappears. It ends the file.
   */
  playPause(address: string, callback?: PlayerCallback, {keepsPlace = false} = {}): () => void {
    this.cancelPending();
    this.latestButton = callback;
    const end = () => {
      if (this.latestButton === callback) this.stop();
    };
    // The same file can be in two messages. Then the callback tells whose button was pressed.
    const isSameButton = !!this.player && callback === this.playerCB;
    const isCurrent = isSameButton && address === this.mediaUrl;
    // The URL of a file can change between two presses of its button, because URLs expire.
    const startAt = callback && isSameButton && !isCurrent ? this.player?.position() : 0;
    if (this.isPlayingAudio()) {
      this.pauseAudio();
      if (isCurrent) return end;
      if (!keepsPlace) this.stop();
    } else if (isCurrent) {
      this.soon(() => this._playPause(), this._updateState);
      return end;
    } else if (!startAt) {
      this.stop();
    }
    this.soon(
      () => void this._reloadPlayer(address, callback, startAt),
      () => callback?.('Play', false, 0, 0, 0),
    );
    return end;
  }

  async _reloadPlayer(mediaUrl: string, playerCB?: PlayerCallback, startAt = 0): Promise<void> {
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
      if (!isLatest()) return;
      this.stop();
      showToast(t('Something went wrong.'));
    };
    try {
      const player = await openSound(mediaUrl, {
        startAt,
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

  /** Stops and unloads the sound. The next `playPause` loads it again. */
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
