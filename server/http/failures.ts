/** One way to fail, for the requests it matches. */
export interface Failure {
  method?: string;
  /** Part of the path, or a pattern; as text "/…/" is a pattern too, since JSON has none. */
  path?: string | RegExp;
  /** How many requests it meets; 1 when left out, -1 for all that follow. */
  times?: number;
  /** Lets that many matching requests pass first. */
  skip?: number;
  /** Wait this long before the request is handled. */
  delayMs?: number;
  /** Cut the connection: before the request is handled, or after it took effect but before the answer. */
  drop?: 'before' | 'after';
  /** Answer with this status and leave everything as it is. */
  status?: number;
  code?: number | string;
  message?: string;
  /** Answer with this JSON and status 200 (or the one given). */
  body?: unknown;
}

export class Failures {
  private list: (Failure & {left: number; toSkip: number})[] = [];

  add(failure: Failure) {
    this.list.push({...failure, left: failure.times ?? 1, toSkip: failure.skip ?? 0});
  }
  clear() {
    this.list = [];
  }
  /** The failure that this request meets; it is used up by that. */
  take(method: string, path: string): Failure | undefined {
    for (const failure of this.list) {
      if (failure.left === 0 || !matches(failure, method, path)) continue;
      if (failure.toSkip > 0) {
        failure.toSkip--;
        continue;
      }
      failure.left--;
      return failure;
    }
  }
}

function matches({method, path}: Failure, wantedMethod: string, wantedPath: string): boolean {
  if (method && method.toUpperCase() !== wantedMethod) return false;
  if (!path) return true;
  if (path instanceof RegExp) return path.test(wantedPath);
  const pattern = /^\/(.*)\/$/.exec(path)?.[1];
  return wantedPath.includes(path) || (pattern !== undefined && new RegExp(pattern).test(wantedPath));
}
