/** What waits last, by its line. */
const last = new Map<string, Promise<void>>();

export interface Turn {
  /** Resolves when all that stood in the line before have ended theirs. */
  comes: Promise<unknown>;
  end: () => void;
}

/** Takes the next place in a line. */
export function takeTurn(line: string): Turn {
  let end!: () => void;
  const ended = new Promise<void>(resolve => {
    end = resolve;
  });
  const comes = last.get(line) ?? Promise.resolve();
  last.set(
    line,
    comes.then(() => ended),
  );
  return {comes, end};
}
