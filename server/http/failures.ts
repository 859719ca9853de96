/** How the server should fail, and for which requests. */
export interface Failure {
  method?: string;
  /**
   * Part of the path, or a regular expression. In JSON, a regular expression is a string between slashes,
   * such as "/messages$/".
   */
  path?: string | RegExp;
  /** How many matching requests fail. 1 by default, -1 for all. */
  times?: number;
  /** How many matching requests succeed before the first one fails. */
  skip?: number;
  /** Delay in ms before the request is handled. */
  delayMs?: number;
  /** Cuts the connection: before the request is handled, or after that but without a response. */
  drop?: 'before' | 'after';
  /** Responds with this HTTP status and doesn't handle the request. */
  status?: number;
  code?: number | string;
  message?: string;
  /** Responds with this JSON and doesn't handle the request. The status is 200 unless `status` is given. */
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
  /** Returns the failure for this request, if there is one, and counts it as used. */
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
