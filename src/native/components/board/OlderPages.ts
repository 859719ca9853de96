export interface Page {
  offset: number;
  limit: number;
}

interface Source {
  limit: number;
  /** The shown items that the server has, the newest first: it counts no others. */
  sent: () => readonly {id: string}[];
  /** Asks the server for a page; the answer tells whether there are older ones, and nothing when it failed. */
  request: (page: Page, onLoaded: (hasMore?: boolean) => void) => void;
  /** More is missing in what is shown. */
  goOn: () => void;
}

/** Fetches what the server has before the items that are shown, a page at a time. */
export class OlderPages {
  /** From the newest item to this one nothing of the server's is missing. */
  private completeTo?: string;

  constructor(private readonly source: Source) {}

  ask() {
    const {limit, sent, request} = this.source;
    const shown = sent();
    const complete = shown.findIndex(({id}) => id === this.completeTo) + 1;
    const offset = complete || Math.min(shown.length, limit);
    request({offset, limit}, hasMore => this.loaded(offset + limit, shown.length, hasMore));
  }

  /** Goes on until nothing is missing in what is shown: after a long absence more than a page may be. */
  private loaded(count: number, countBefore: number, hasMore?: boolean) {
    if (hasMore === undefined) return;
    const shown = this.source.sent();
    this.completeTo = shown[Math.min(count, shown.length) - 1]?.id;
    const hasBroughtNothing = count === countBefore;
    if (hasMore && (count < shown.length || hasBroughtNothing)) this.source.goOn();
  }
}
