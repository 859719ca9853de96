/** The steps that one component takes a little later, unless it has gone by then. */
export class Timers<Name extends string = never> {
  private readonly pending = new Set<ReturnType<typeof setTimeout>>();
  private readonly named = new Map<Name, ReturnType<typeof setTimeout>>();
  private hasEnded = false;

  later(delayMs: number, act: () => void) {
    if (this.hasEnded) return undefined;
    const timer = setTimeout(() => {
      this.pending.delete(timer);
      act();
    }, delayMs);
    this.pending.add(timer);
    return timer;
  }

  /** A step with a name; asked for again it starts waiting anew. */
  after(delayMs: number, name: Name, act: () => void) {
    this.stop(name);
    const timer = this.later(delayMs, act);
    if (timer !== undefined) this.named.set(name, timer);
  }

  stop(name: Name) {
    const timer = this.named.get(name);
    if (timer === undefined) return;
    clearTimeout(timer);
    this.pending.delete(timer);
    this.named.delete(name);
  }

  /** The component has gone: what it still asks for won't happen. */
  end() {
    this.hasEnded = true;
    for (const timer of this.pending) clearTimeout(timer);
    this.pending.clear();
  }
}
