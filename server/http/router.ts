import type {IncomingHttpHeaders} from 'node:http';
import type {Person} from '../organisation/types';
import type {Part} from './multipart';

export interface Call {
  method: string;
  path: string;
  params: Record<string, string>;
  query: URLSearchParams;
  headers: IncomingHttpHeaders;
  /** The parsed JSON body, or an empty object. */
  body: any;
  parts: Part[];
  /** The URL with which the client has reached the server. Ends in "/". */
  server: string;
  /** The signed-in user. On open routes it is undefined if the request has no valid token. */
  me: Person;
}

/** A response that isn't JSON: a picture, file, web page or redirect. */
export class RawAnswer {
  constructor(
    readonly type: string,
    readonly bytes: Buffer,
    readonly headers: Record<string, string> = {},
    readonly status = 200,
  ) {}
}

export type Handler = (call: Call) => unknown;
interface Route {
  method: string;
  segments: string[];
  open: boolean;
  handler: Handler;
}

export const segmentsOf = (path: string) => path.split('/').filter(Boolean);

/**
 * Finds the handler of a request. Ignores double and trailing slashes. If several routes match, the one with
 * the fewest parameters wins.
 */
export class Router {
  private routes: Route[] = [];

  private add = (method: string, open: boolean) => (path: string, handler: Handler) => {
    this.routes.push({method, segments: segmentsOf(path), open, handler});
  };
  get = this.add('GET', false);
  post = this.add('POST', false);
  put = this.add('PUT', false);
  delete = this.add('DELETE', false);
  /** Routes that need no sign-in. */
  open = {get: this.add('GET', true), post: this.add('POST', true), put: this.add('PUT', true)};

  find(method: string, path: string): {route: Route; params: Record<string, string>} | undefined {
    const segments = segmentsOf(path);
    let best: {route: Route; params: Record<string, string>} | undefined;
    for (const route of this.routes) {
      if (route.method !== method || route.segments.length !== segments.length) continue;
      const params: Record<string, string> = {};
      const fits = route.segments.every((segment, at) => {
        if (!segment.startsWith(':')) return segment === segments[at];
        params[segment.slice(1)] = decode(segments[at]);
        return true;
      });
      if (fits && (!best || Object.keys(params).length < Object.keys(best.params).length))
        best = {route, params};
    }
    return best;
  }
}

function decode(text: string) {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
