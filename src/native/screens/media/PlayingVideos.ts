import type {OverlayVideoPlayer} from '@/components/VideoPlayer/OverlayVideoPlayer';

/** Collects the video players of the gallery's pages, to pause them all. */
export class PlayingVideos {
  private players = new Map<string, OverlayVideoPlayer>();
  private keepers = new Map<string, (player: OverlayVideoPlayer | null) => void>();

  /**
   * Returns the `ref` callback for an item's player. It is always the same function, so that React doesn't
   * call it on every render.
   */
  keep(key: string) {
    const known = this.keepers.get(key);
    if (known) return known;
    const keeper = (player: OverlayVideoPlayer | null) => {
      if (player) this.players.set(key, player);
      else this.players.delete(key);
    };
    this.keepers.set(key, keeper);
    return keeper;
  }

  pause() {
    for (const player of this.players.values()) player.setVideoPassed();
  }
}
