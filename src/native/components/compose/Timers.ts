/** The pending steps of one component, by name; a step asked for again starts waiting anew. */
export class Timers<Name extends string> {
  private readonly pending = new Map<Name, ReturnType<typeof setTimeout>>();
  private hasEnded = false;

  after(delayMs: number, name: Name, act: () => void) {
    this.stop(name);
    if (this.hasEnded) return;
    this.pending.set(name, setTimeout(act, delayMs));
  }
  stop(name: Name) {
    clearTimeout(this.pending.get(name));
    this.pending.delete(name);
  }
  /** The component has gone: what it still asks for won't happen. */
  end() {
    this.hasEnded = true;
    for (const name of this.pending.keys()) this.stop(name);
  }
}
