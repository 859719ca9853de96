const CLOSED_MS = 3000;

/** Lets through who types, so that a person's many events don't redraw the chat all the time. */
export class TypingGate {
  private seen = new Set<string>();
  private timer?: ReturnType<typeof setTimeout>;

  /** Somebody new always passes; a repeated event closes the gate for a while, after which everybody is new. */
  passes(userId: string): boolean {
    if (!this.seen.has(userId)) {
      this.seen.add(userId);
      return true;
    }
    if (this.timer) return false;
    this.timer = setTimeout(() => {
      this.seen.clear();
      this.timer = undefined;
    }, CLOSED_MS);
    return true;
  }

  close() {
    clearTimeout(this.timer);
  }
}
