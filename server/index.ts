import http, {type IncomingMessage, type ServerResponse} from 'node:http';
import type {AddressInfo, Socket} from 'node:net';
import {Bot} from './bot';
import {Colleague} from './colleague';
import {Failures, type Failure} from './http/failures';
import {HttpError} from './http/errors';
import {parseMultipart} from './http/multipart';
import {RawAnswer, Router, type Call} from './http/router';
import {Live} from './live';
import {withServer} from './organisation/ids';
import type {Person} from './organisation/types';
import {seed, type Scale} from './organisation/seed';
import {Views} from './organisation/views';
import {addRoutes} from './routes';
import type {World} from './world';

export interface ServerOptions extends Scale {
  /** 0, the default, takes a free one. */
  port?: number;
  /** Loopback only, unless named. */
  host?: string;
  /** A colleague answers what a signed-in person writes. */
  answers?: boolean;
  /** What comes with a known client id is not stored twice. */
  dedupe?: boolean;
}

export interface LoggedRequest {
  method: string;
  path: string;
  query: Record<string, string>;
  body: any;
  userId?: string;
  /** 0 when the connection was cut instead of an answer. */
  status: number;
}

export interface Controls {
  /** Makes matching requests fail. */
  fail(failure: Failure): void;
  /** Ends all failures, and being offline. */
  recover(): void;
  /** While on, every connection is cut at once. */
  offline(on: boolean): void;
  dropSockets(): void;
  expireTokens(userId?: string): void;
  setAnswers(on: boolean): void;
  setDedupe(on: boolean): void;
  /** The organisation as it was at the start, or with another scale. */
  reset(scale?: Scale): void;
  requests: LoggedRequest[];
  world: World;
}

export interface RunningServer {
  /** Ends in "/". */
  url: string;
  port: number;
  close(): Promise<void>;
  controls: Controls;
}

const BODY_LIMIT = 64 * 1024 * 1024;
const LOG_LIMIT = 5000;
const LOOPBACK = /^(::1|::ffff:127\..*|127\..*)$/;
const LOCAL_HOST = /^(localhost|127\.0\.0\.1|\[::1\])$/;

export async function startServer(options: ServerOptions = {}): Promise<RunningServer> {
  const router = new Router();
  const failures = new Failures();
  const requests: LoggedRequest[] = [];
  const connections = new Set<Socket>();
  let isOffline = false;

  const server = http.createServer((request, response) => void serve(request, response));
  server.on('connection', socket => {
    if (isOffline) return socket.destroy();
    connections.add(socket);
    socket.on('close', () => connections.delete(socket));
  });

  const live = new Live(server, () => world.organisation);
  const organisation = seed(options);
  const world: World = {
    organisation,
    views: new Views(organisation),
    live,
    dedupe: options.dedupe ?? true,
    wrote: (entryId, author) => colleague.heard(entryId, author),
  };
  const colleague = new Colleague(world, options.answers ?? true);
  const bot = new Bot(server, world);
  addRoutes(router, world, bot);

  const controls: Controls = {
    fail: failure => failures.add(failure),
    recover() {
      failures.clear();
      isOffline = false;
    },
    offline(on) {
      isOffline = on;
      if (on) for (const socket of connections) socket.destroy();
    },
    dropSockets() {
      live.drop();
      bot.drop();
    },
    expireTokens: userId => world.organisation.expireTokens(userId),
    setAnswers: on => colleague.setActive(on),
    setDedupe(on) {
      world.dedupe = on;
    },
    reset(scale) {
      controls.recover();
      colleague.stop();
      live.forgetTokens();
      controls.dropSockets();
      requests.length = 0;
      world.organisation = seed(scale ?? options);
      world.views = new Views(world.organisation);
    },
    requests,
    world,
  };

  function personOf(request: IncomingMessage): Person | undefined {
    const token = /^bearer (.+)$/i.exec(request.headers.authorization ?? '')?.[1];
    return token ? world.organisation.personByToken(token) : undefined;
  }

  async function serve(request: IncomingMessage, response: ServerResponse) {
    const server = `http://${request.headers.host ?? 'localhost'}/`;
    const method = request.method ?? 'GET';
    const isAllowedOrigin = allowOrigin(request, response);
    if (method === 'OPTIONS') return response.writeHead(204).end();

    let status = 0;
    let call: Partial<Call> = {};
    const send = (answer: unknown, code = 200) => {
      status = answer instanceof RawAnswer ? answer.status : code;
      if (response.destroyed) return;
      if (answer instanceof RawAnswer) {
        response.writeHead(answer.status, {
          'Content-Type': answer.type,
          'Content-Length': answer.bytes.length,
          ...answer.headers,
        });
        return response.end(method === 'HEAD' ? undefined : answer.bytes);
      }
      const json = withServer(JSON.stringify(answer ?? {}), server);
      response.writeHead(code, {
        'Content-Type': 'application/json; charset=utf-8',
        'Cache-Control': 'no-store',
      });
      response.end(json);
    };

    try {
      // Taken apart by hand: a path that begins with "//" would read as a host.
      const [rawPath, search = ''] = (request.url ?? '/').split(/\?(.*)/s);
      const path = rawPath.replace(/\/{2,}/g, '/');
      const query = new URLSearchParams(search);
      call = {method, path, query};
      const raw = await readBody(request);
      const type = request.headers['content-type'] ?? '';
      const isMultipart = type.startsWith('multipart/form-data');
      call.parts = isMultipart ? parseMultipart(raw, type) : [];

      if (path === '/__control') {
        const isLocal = LOOPBACK.test(request.socket.remoteAddress ?? '') && isAllowedOrigin;
        if (!isLocal) throw new HttpError(403, 'Only from this computer.');
        return send(control(controls, parseJson(raw)));
      }

      const failure = failures.take(method, path);
      if (failure?.delayMs) await new Promise(resolve => setTimeout(resolve, failure.delayMs).unref());
      if (failure?.drop === 'before') return void request.socket.destroy();
      call.body = isMultipart ? {} : parseJson(raw);
      if (failure?.status && failure.status >= 400) {
        throw new HttpError(
          failure.status,
          failure.message ?? 'The server was told to refuse this.',
          failure.code,
        );
      }
      if (failure && 'body' in failure) return send(failure.body, failure.status);

      const found = router.find(method === 'HEAD' ? 'GET' : method, path);
      if (!found) throw new HttpError(404, `Nothing answers ${method} ${path}.`);
      const me = personOf(request);
      call.me = me;
      if (!me && !found.route.open)
        throw new HttpError(401, 'Your session has expired. Please sign in again.');
      const {params} = found;
      if (me && params.userId && params.userId !== me.id)
        throw new HttpError(403, 'This belongs to somebody else.');

      const answer = await found.route.handler({...call, params, headers: request.headers, server} as Call);
      if (failure?.drop === 'after') return void request.socket.destroy();
      send(answer);
    } catch (error) {
      if (error instanceof HttpError) return send(error.body, error.status);
      console.error(`${method} ${request.url}:`, error);
      send({errors: [{code: 500, msg: 'Something went wrong on the server.'}]}, 500);
    } finally {
      if (call.path && call.path !== '/__control') {
        if (requests.length >= LOG_LIMIT) requests.splice(0, LOG_LIMIT / 10);
        requests.push({
          method,
          path: call.path,
          query: Object.fromEntries(call.query ?? []),
          body: withoutPassword(call.body),
          userId: call.me?.id,
          status,
        });
      }
    }
  }

  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(options.port ?? 0, options.host ?? '127.0.0.1', resolve);
  });
  const {port} = server.address() as AddressInfo;

  return {
    url: `http://localhost:${port}/`,
    port,
    controls,
    async close() {
      colleague.stop();
      bot.close();
      const closed = live.close(); // closes the HTTP server, too
      for (const socket of connections) socket.destroy();
      await closed;
    },
  };
}

/** The app in the browser comes from another port of this computer. */
function allowOrigin(request: IncomingMessage, response: ServerResponse): boolean {
  response.setHeader('Cross-Origin-Resource-Policy', 'cross-origin');
  response.setHeader('Vary', 'Origin');
  const {origin} = request.headers;
  if (!origin) return true;
  const hostname = URL.canParse(origin) ? new URL(origin).hostname : '';
  const ownHostname = (request.headers.host ?? '').replace(/:\d+$/, '');
  if (!LOCAL_HOST.test(hostname) && hostname !== ownHostname) return false;
  response.setHeader('Access-Control-Allow-Origin', origin);
  response.setHeader('Access-Control-Allow-Methods', 'GET, HEAD, POST, PUT, DELETE');
  response.setHeader(
    'Access-Control-Allow-Headers',
    request.headers['access-control-request-headers'] ?? 'authorization, content-type, session, auth',
  );
  response.setHeader('Access-Control-Expose-Headers', 'Content-Length, Content-Range');
  response.setHeader('Access-Control-Max-Age', '600');
  return LOCAL_HOST.test(hostname);
}

async function readBody(request: IncomingMessage): Promise<Buffer> {
  const pieces: Buffer[] = [];
  let size = 0;
  for await (const piece of request) {
    size += piece.length;
    if (size > BODY_LIMIT) throw new HttpError(413, 'This is too large.');
    pieces.push(piece);
  }
  return Buffer.concat(pieces);
}

function parseJson(raw: Buffer) {
  if (!raw.length) return {};
  try {
    return JSON.parse(raw.toString('utf8')) ?? {};
  } catch {
    throw new HttpError(400, 'The request is not valid JSON.');
  }
}

const withoutPassword = (body: any) =>
  body && typeof body === 'object' && 'password' in body
    ? {...body, password: '…', client_secret: '…'}
    : body;

/** The controls for those outside of this process: `{"fail": {"path": "/messages", "status": 500}}`. */
function control(controls: Controls, wish: any) {
  if (wish.reset) controls.reset(wish.reset === true ? undefined : wish.reset);
  if (wish.recover) controls.recover();
  if (wish.fail) for (const failure of [wish.fail].flat()) controls.fail(failure);
  // For that many milliseconds, since nobody could end it from outside; the answer gets out first.
  if (wish.offline) {
    setTimeout(() => controls.offline(true), 20).unref();
    setTimeout(() => controls.offline(false), 20 + Number(wish.offline)).unref();
  }
  if (wish.dropSockets) controls.dropSockets();
  if (wish.expireTokens) controls.expireTokens(wish.expireTokens === true ? undefined : wish.expireTokens);
  if (wish.answers !== undefined) controls.setAnswers(wish.answers);
  if (wish.dedupe !== undefined) controls.setDedupe(wish.dedupe);
  const requests = wish.requests ? [...controls.requests] : undefined;
  if (wish.requests === 'clear') controls.requests.length = 0;
  return {requests, mails: controls.world.organisation.mails, sockets: controls.world.live.connections};
}
