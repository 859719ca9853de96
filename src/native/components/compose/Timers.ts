/** The pending steps of one component, by name; a step asked for again starts waiting anew. */
export class Timers<Name extends string> {
  private readonly pending = new Map<Name, ReturnType<typeof setTimeout>>();

  after(delayMs: number, name: Name, act: () => void) {
    this.stop(name);
    this.pending.set(name, setTimeout(act, delayMs));
  }
  stop(name: Name) {
    clearTimeout(this.pending.get(name));
    this.pending.delete(name);
  }
  stopAll() {
    for (const name of this.pending.keys()) this.stop(name);
  }
}
