import {Component, createRef} from 'react';
import type {VideoSurfaceProps, VideoSurfaceRef} from './VideoSurface';

export type {VideoSurfaceProps, VideoSurfaceRef} from './VideoSurface';

const FAR_AWAY_S = 1e7;

/** A video without controls. It fills its parent. */
export class VideoSurface extends Component<VideoSurfaceProps> implements VideoSurfaceRef {
  private video = createRef<HTMLVideoElement>();
  /** Whether the player seeks to the end to find out the length. A browser's recordings don't contain it. */
  private isMeasuring = false;

  componentDidMount() {
    this.apply();
  }
  componentDidUpdate() {
    this.apply();
  }

  seek(seconds: number) {
    if (this.video.current) this.video.current.currentTime = seconds;
  }
  enterFullScreen() {
    void this.video.current?.requestFullscreen().catch(() => {});
  }

  private apply() {
    const video = this.video.current;
    if (!video) return;
    const {isPaused, isMuted, rate, volume} = this.props;
    Object.assign(video, {muted: isMuted, volume, playbackRate: rate});
    if (isPaused) video.pause();
    else if (video.paused && !video.ended) void video.play().catch(() => {});
  }

  private measured = () => {
    const duration = this.video.current?.duration ?? 0;
    if (Number.isFinite(duration)) {
      if (this.isMeasuring) this.seek(0);
      this.isMeasuring = false;
      this.props.onLoad(duration);
    } else if (!this.isMeasuring) {
      this.isMeasuring = true;
      this.seek(FAR_AWAY_S);
    }
  };
  private progressed = () => {
    if (!this.isMeasuring) this.props.onProgress(this.video.current?.currentTime ?? 0);
  };
  private ended = () => {
    if (!this.isMeasuring && !this.props.isPaused) this.props.onEnd();
  };

  render() {
    return (
      <video
        ref={this.video}
        src={this.props.uri}
        playsInline
        onDurationChange={this.measured}
        onTimeUpdate={this.progressed}
        onEnded={this.ended}
        onError={this.props.onError}
        style={{position: 'absolute', width: '100%', height: '100%', objectFit: 'contain'}}
      />
    );
  }
}
