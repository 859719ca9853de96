/** What waits last, by its line. */
const last = new Map<string, Promise<void>>();

export interface Turn {
  /** Resolves when all that stood in the line before have ended theirs; fails at once when one of them gives up. */
  comes: Promise<unknown>;
  /** With a failure, all that wait behind fail with it. */
  end: (failure?: object) => void;
}

/** Takes the next place in a line. */
export function takeTurn(line: string): Turn {
  let end!: (failure?: object) => void;
  const ended = new Promise<void>((resolve, reject) => {
    end = failure => (failure ? reject(failure) : resolve());
  });
  const comes = last.get(line) ?? Promise.resolve();
  const mine = comes.then(() => ended);
  last.set(line, mine);
  const leave = () => {
    if (last.get(line) === mine) last.delete(line);
  };
  mine.then(leave, leave);
  ended.catch(leave);
  return {comes, end};
}
