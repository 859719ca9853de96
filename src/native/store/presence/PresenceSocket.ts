import type {AxiosResponse} from 'axios';
import {io, type Socket} from 'socket.io-client';
import {accountStore} from '@/database';
import {getUserId} from '@/lib/currentUser';
import {liveLink} from '@/lib/liveLink';
import {showToast} from '@/lib/toast';
import {serverConfig} from '@/platform/serverConfig';
import {notificationActions} from '../actions/presence';
import {syncActions} from '../actions/sync';
import {apiClient} from '../api';
import {GrowingPause} from '@/lib/GrowingPause';
import type {AppAction} from '../reducer';
import {dispatch} from '../storeRef';

const PING_MS = 10_000;
const OPEN_TIMEOUT_MS = 15_000;

/** A token that takes longer would keep the app from asking again. */
const TOKEN_TIMEOUT_MS = 15_000;

/** What the server tells -> the action that carries it on. Other events are of no interest. */
const EVENTS: Record<string, (event: any) => AppAction> = {
  notification: notificationActions.setNotification,
  live: notificationActions.setLiveActionNotification,
  typing: notificationActions.setNotificationTyping,
};

/** Statuses that another attempt would only repeat. */
const FINAL = [401, 403, 410];

/**
 * The live link to the presence server. It opens when told to, and after a drop by itself, for as long
 * as the app is in front and the phone has a network; the Main screen opens it again after that.
 */
class PresenceLink {
  presence = serverConfig.presenceServer;
  /** The one connection: handlers of any other stay silent. */
  sio?: Socket;
  isConnecting = false;
  /** The next opening follows a gap, so what happened in between has to be fetched: also since the first sync. */
  webSocketReconnected = true;
  isNetWorkAvailable = true;
  appState = 'active';
  _interval?: ReturnType<typeof setInterval>;
  /** The boards whose typing is wanted: every connection has to be told. */
  private typingBoards?: string[];
  private retry?: ReturnType<typeof setTimeout>;
  private attempt = 0;
  /** Attempts in a row that have failed. */
  private failures = 0;
  private readonly pause = new GrowingPause();

  connectToWebSocket = async () => {
    clearTimeout(this.retry);
    const attempt = ++this.attempt;
    const userId = getUserId();
    const isCurrent = () => attempt === this.attempt && userId === getUserId();
    this.isConnecting = true;
    try {
      const {data} = await apiClient.post('/api/1.1/presence/start', undefined, {
        timeout: TOKEN_TIMEOUT_MS,
        isQuiet: true,
      });
      if (data && userId && isCurrent()) this.createSocketConnection(userId, data.sToken);
    } catch (response) {
      if (!isCurrent()) return;
      // A lost connection isn't worth a word.
      if (response && this.failures === 0) showToast('Something went wrong.', 'short', 'bottom');
      if (!FINAL.includes((response as AxiosResponse | undefined)?.status ?? 0))
        this.retryAfterFailure(userId);
    } finally {
      if (attempt === this.attempt) this.isConnecting = false;
    }
  };

  createSocketConnection = (userId: string, sToken: string): Socket | undefined => {
    this.disconnect();
    clearTimeout(this.retry);
    try {
      const socket = io(this.presence, {
        transports: ['websocket'],
        forceNew: true,
        reconnection: false,
        timeout: OPEN_TIMEOUT_MS,
        query: {userid: userId, channels: '7', sToken, rnd: String(Date.now())},
      });
      this.sio = socket;
      this.listen(socket, userId);
      return socket;
    } catch {
      return undefined;
    }
  };

  private listen(socket: Socket, userId: string) {
    const isOurs = () => this.sio === socket && getUserId() === userId;

    socket.on('connect', () => {
      if (!isOurs()) return;
      this.failures = 0;
      this.pause.opened();
      this.startSendingPingPong();
      this.isConnecting = false;
      this.subscribeToTyping();
      liveLink.opened();
      if (this.webSocketReconnected) {
        this.webSocketReconnected = false;
        dispatch(syncActions.startLaterSync({shouldSendUpdate: false}));
      }
    });
    socket.on('disconnect', () => {
      if (this.sio !== socket) return;
      liveLink.closed();
      this.webSocketReconnected = true;
      this.stopSendingPingPong();
      this.isConnecting = false;
      this.retryIn(this.pause.next(), userId);
    });
    socket.on('connect_error', () => {
      if (isOurs()) this.retryAfterFailure(userId);
    });
    for (const [name, actionFor] of Object.entries(EVENTS)) {
      socket.on(name, event => {
        if (isOurs()) dispatch(actionFor(event));
      });
    }
  }

  private retryIn(delayMs: number, userId?: string) {
    clearTimeout(this.retry);
    this.retry = setTimeout(() => {
      const mayConnect = this.appState === 'active' && !this.isConnecting && this.isNetWorkAvailable;
      if (mayConnect && accountStore.getAccessToken() && getUserId() === userId) {
        this.connectToWebSocket();
      }
    }, delayMs);
  }

  private retryAfterFailure(userId?: string) {
    this.failures++;
    this.webSocketReconnected = true;
    this.retryIn(this.pause.next(), userId);
  }

  disconnect = () => {
    this.sio?.close(); // its "disconnect" handler runs within this call
    this.sio = undefined;
  };

  /** Ends the link together with the session: nothing of it may reach the next user. */
  endSession = () => {
    this.attempt++;
    this.disconnect();
    clearTimeout(this.retry);
    this.isConnecting = false;
    this.failures = 0;
    this.pause.reset();
    this.webSocketReconnected = true;
    this.typingBoards = undefined;
  };

  isConnected = () => !!this.sio?.connected;
  isWSConnecting = () => this.isConnecting;
  setIsReconnected = (reconnected: boolean) => {
    this.webSocketReconnected = reconnected;
  };
  // What comes back may have mended the connection: there is no need to wait for long any more.
  setIsNetworkAvailable = (available: boolean) => {
    if (available && !this.isNetWorkAvailable) this.pause.reset();
    this.isNetWorkAvailable = available;
  };
  setAppState = (state: string) => {
    if (state === 'active' && this.appState !== 'active') this.pause.reset();
    this.appState = state;
  };

  startSendingPingPong = () => {
    this.stopSendingPingPong();
    this._interval = setInterval(() => this.sio?.emit('pong from the client'), PING_MS);
  };
  stopSendingPingPong = () => {
    clearInterval(this._interval);
    this._interval = undefined;
  };

  private subscribeToTyping() {
    if (!this.typingBoards || !this.isConnected()) return;
    this.sio?.emit('typingSubscribe', {args: [{resourceIds: this.typingBoards}]});
  }

  /** Subscribes to the typing of some boards, or tells that the user is typing. */
  sendDataToSocket = (kind: 'typingSubscribe' | 'typing', data: any) => {
    if (kind === 'typingSubscribe') {
      this.typingBoards = data;
      this.subscribeToTyping();
    } else if (this.isConnected()) this.sio?.emit(kind, {args: [data]});
  };
}

export const PresenceSocket = new PresenceLink();
