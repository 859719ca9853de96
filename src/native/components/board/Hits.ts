import {emptyArray} from '@/lib/empty';

interface Host {
  /** The record ids of what holds the text, the newest first. */
  find: (text: string) => Promise<readonly string[]>;
  changed: () => void;
  goTo: (id: string, delayMs: number) => void;
}

const GO_AFTER_MS = 500;

/** What a search in an open board has found, and which of it is looked at. */
export class Hits {
  ids: readonly string[] = emptyArray;
  index = 0;
  private text = '';

  constructor(private readonly host: Host) {}

  get current(): string | undefined {
    return this.ids[this.index];
  }

  /** Marks the newest item that holds the text, and goes to it if told to; without a text the search ends. */
  async search(text: string, goesThere: boolean) {
    this.text = text;
    this.show(emptyArray, 0);
    if ((await this.findAgain()) && goesThere) this.step(0, GO_AFTER_MS);
  }

  /** What holds the text now. The current hit stays the current one. Answers whether there is any. */
  async findAgain(): Promise<boolean> {
    const {text} = this;
    if (!text) return false;
    const ids: readonly string[] = await this.host.find(text).catch(() => emptyArray);
    if (this.text !== text) return false;
    this.show(ids, this.current ? Math.max(ids.indexOf(this.current), 0) : 0);
    return ids.length > 0;
  }

  /** Goes one towards older (1) or newer ones (-1), or once more to the current one. */
  step = (step: 0 | 1 | -1, delayMs = 0) => {
    const index = this.index + step;
    if (!this.ids[index]) return;
    this.show(this.ids, index);
    this.host.goTo(this.ids[index], delayMs);
  };

  private show(ids: readonly string[], index: number) {
    this.ids = ids;
    this.index = index;
    this.host.changed();
  }
}
