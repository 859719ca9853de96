const FIRST_MS = 1000;
const LONGEST_MS = 60_000;
/** A connection that ends sooner was none: some servers accept one only to drop it. */
const LASTING_MS = 10_000;

/** The pauses between attempts to connect: each twice as long as the last, until a connection has lasted. */
export class GrowingPause {
  private attempts = 0;
  private openedAt = Infinity;

  opened() {
    this.openedAt = Date.now();
  }

  /** How long to wait, now that an attempt has failed or a connection has ended. */
  next(): number {
    if (Date.now() - this.openedAt >= LASTING_MS) this.reset();
    this.openedAt = Infinity;
    return Math.min(FIRST_MS * 2 ** this.attempts++, LONGEST_MS);
  }

  reset() {
    this.attempts = 0;
  }
}
