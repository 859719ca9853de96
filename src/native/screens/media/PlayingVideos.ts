import type {OverlayVideoPlayer} from '@/components/VideoPlayer/OverlayVideoPlayer';

/** The video players of a screen's pages. */
export class PlayingVideos {
  private players = new Map<string, OverlayVideoPlayer>();
  private keepers = new Map<string, (player: OverlayVideoPlayer | null) => void>();

  /** The `ref` for the player of this item: the same one at every drawing. */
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
