import type {Server as HttpServer} from 'node:http';
import {Server, type Socket} from 'socket.io';
import {secret, withServer} from './organisation/ids';
import type {Organisation} from './organisation/organisation';

export interface LiveEvent {
  /** The event code. `EventCode` has those that the app knows. */
  t: string;
  ed?: Record<string, unknown>;
  event?: string;
  /** The id of the user whom the event is about. */
  userId?: string;
  resourceType?: string;
  payload: unknown;
}

/** The presence socket. It tells signed-in clients what has changed and who is typing. */
export class Live {
  private io: Server;
  private startTokens = new Map<string, string>();

  constructor(
    server: HttpServer,
    private organisation: () => Organisation,
  ) {
    this.io = new Server(server, {
      cors: {origin: true},
      serveClient: false,
      destroyUpgrade: false,
      transports: ['websocket'],
    });
    this.io.use((socket, next) => {
      const {userid, sToken} = socket.handshake.query;
      const isKnown = !!userid && this.startTokens.get(String(sToken)) === userid;
      next(isKnown ? undefined : new Error('Unknown token'));
    });
    this.io.on('connection', socket => this.welcome(socket));
  }

  private welcome(socket: Socket) {
    const userId = String(socket.handshake.query.userid);
    socket.data.server = `http://${socket.handshake.headers.host}/`;
    void socket.join(`user ${userId}`);
    socket.on('typingSubscribe', message => {
      for (const boardId of message?.args?.[0]?.resourceIds ?? []) {
        if (this.mayRead(userId, boardId)) void socket.join(`board ${boardId}`);
      }
    });
    socket.on('typing', message => {
      const boardId = message?.args?.[0]?.resourceId;
      if (this.mayRead(userId, boardId)) {
        socket.to(`board ${boardId}`).emit('typing', {resourceId: boardId, userId});
      }
    });
  }

  private mayRead(userId: string, boardId: string): boolean {
    const board = this.organisation().boards.get(boardId);
    return !!board && this.organisation().accessTo(board, userId) >= 20;
  }
  /** The ids of the users who have opened the board on their current connection and may still read it. */
  watching(boardId: string): string[] {
    const ids = [...(this.io.sockets.adapter.rooms.get(`board ${boardId}`) ?? [])];
    const userIds = ids.map(id => String(this.io.sockets.sockets.get(id)?.handshake.query.userid));
    return userIds.filter(userId => this.mayRead(userId, boardId));
  }

  /** Returns a token with which the user can open the socket. */
  admit(userId: string): string {
    const token = secret();
    this.startTokens.set(token, userId);
    return token;
  }

  /** Sends each user the event that `describe` returns for them. */
  tell(userIds: Iterable<string>, describe: (userId: string) => LiveEvent) {
    for (const userId of new Set(userIds)) {
      const sockets = this.socketsOf(userId);
      if (!sockets.length) continue;
      const {t, ed = {}, event, userId: about, resourceType, payload} = describe(userId);
      const notification = {
        customdata: {t, ed, event, userId: about, resourceType},
        payload,
        userId: about,
        nStats: {bell: this.organisation().bellOf(userId)},
      };
      this.emit(sockets, 'notification', notification);
    }
  }
  profileChanged(userId: string) {
    this.emit(this.socketsOf(userId), 'live', {entity: 'profile', action: 'update'});
  }
  typing(boardId: string, userId: string) {
    this.io.to(`board ${boardId}`).emit('typing', {resourceId: boardId, userId});
  }

  private emit(sockets: Socket[], event: string, data: unknown) {
    const json = JSON.stringify(data);
    for (const socket of sockets) socket.emit(event, JSON.parse(withServer(json, socket.data.server)));
  }
  private socketsOf(userId: string): Socket[] {
    const ids = this.io.sockets.adapter.rooms.get(`user ${userId}`) ?? [];
    return [...ids].flatMap(id => this.io.sockets.sockets.get(id) ?? []);
  }
  isHere = (userId: string) => this.socketsOf(userId).length > 0;
  get connections() {
    return this.io.sockets.sockets.size;
  }

  drop() {
    for (const socket of this.io.sockets.sockets.values()) socket.conn.close();
  }
  forgetTokens() {
    this.startTokens.clear();
  }
  async close() {
    await this.io.close();
  }
}
