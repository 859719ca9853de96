/** Steps that a screen takes a little later, unless it has gone by then. */
export class Delays {
  private pending = new Set<ReturnType<typeof setTimeout>>();

  after(delayMs: number, act: () => void) {
    const timer = setTimeout(() => {
      this.pending.delete(timer);
      act();
    }, delayMs);
    this.pending.add(timer);
    return timer;
  }

  stopAll() {
    for (const timer of this.pending) clearTimeout(timer);
  }
}
