import {isAxiosError} from 'axios';
import EventEmitter from 'eventemitter3';
import {accountStore} from '@/database';
import {appSettings, serverConfig} from '@/platform/serverConfig';
import {GrowingPause} from '../GrowingPause';
import {
  authorizationHeader,
  botServer,
  type BotAuthorization,
  type BotUserInfo,
  type CustomData,
  type SearchConfig,
  type userContext,
} from './config';
import {SearchSDKClient} from './SearchSDKClient';

export const RTM_EVENT = {
  CONNECTING: 'connecting',
  AUTHENTICATED: 'authenticated',
  ON_OPEN: 'on_open',
  ON_DISCONNECT: 'disconnect',
  ON_CLOSE: 'on_close',
  ON_ERROR: 'on_error',
  ON_MESSAGE: 'on_message',
  ON_FAILURE: 'failure',
  PING: 'ping',
  PONG: 'pong',
  ERROR: 'error',
  RECONNECTING: 'reconnecting',
  UNABLE_TO_RTM_START: 'unable_to_rtm_start',
  GET_HISTORY: 'get_history',
  GET_RESULT_VIEW_SETTINGS: 'result_view_settings',
} as const;

/** Makes a frame at the time of its sending, when there is a grant to put into it. */
export type BuildFrame = () => object;

const RETRY_MS = 2000;
const HISTORY_LENGTH = 40;

export interface BotInfo {
  chatBot: string;
  taskBotId: string;
  searchIndexId: string;
  client: string;
  linkedBotCustomData: Record<string, unknown>;
  customData: ReturnType<typeof userContext>;
}

/** How results of one kind of search are drawn. */
export interface ResultViewSettings {
  interface: string;
  appearance: {type: string; [more: string]: any}[];
}

/**
 * The link to the assistant's server: one grant for each signed-in user, and one socket, which is
 * open only while the conversation is.
 */
export class RtmClient extends EventEmitter {
  readonly searchSDK = new SearchSDKClient();
  pingInterval = 5000;
  timer?: ReturnType<typeof setInterval>;
  /** The user's grant was asked for, or is there already. */
  isConnecting = false;
  jwtToken?: string;
  botUrl?: string;
  botInfo?: BotInfo;
  customData?: CustomData;
  searchConfig?: SearchConfig;
  userInfo?: BotUserInfo;
  authorization?: BotAuthorization;
  resultViewSettings: ResultViewSettings[] = [];
  webSocket?: WebSocket;
  sessionActive = false;
  appState = 'active';
  isNetWorkAvailable = true;

  private userId?: string;
  /** Replaced when the user signs out: answers to anything asked before are dropped. */
  private session = {};
  private retry?: ReturnType<typeof setTimeout>;
  private readonly pause = new GrowingPause();
  /** A grant that was refused is asked for again after a growing pause. */
  private mayAskAt = 0;
  /** A socket closed on purpose, whose end is still to be told. */
  private closing?: WebSocket;
  /** Replaced by each request for a socket: the answer to an older one opens none. */
  private opening = {};
  /** Said while no socket was open. */
  private unsent: BuildFrame[] = [];

  initialize(botInfo: BotInfo, customData: CustomData, searchConfig: SearchConfig) {
    const userId = accountStore.getUserId();
    if (this.userId !== undefined && this.userId !== userId) this.endSession();
    this.userId = userId;
    this.botInfo = botInfo;
    this.customData = customData;
    this.searchConfig = searchConfig;
  }

  /** Forgets the user, so that nothing of theirs reaches the next one. */
  endSession() {
    const {webSocket} = this;
    this.session = {};
    this.webSocket = this.closing = undefined;
    webSocket?.close();
    clearInterval(this.timer);
    this.forgetConversation();
    this.pause.reset();
    this.isConnecting = this.sessionActive = false;
    this.userId = this.jwtToken = this.botUrl = this.botInfo = undefined;
    this.customData = this.searchConfig = this.userInfo = this.authorization = undefined;
    this.resultViewSettings = [];
    this.searchSDK.initialize();
  }

  /** Remembers who asks; the function tells whether an answer still reaches the same person. */
  private asker() {
    const {session} = this;
    const userId = accountStore.getUserId();
    return () => session === this.session && userId === accountStore.getUserId();
  }

  async connectWithJwToken(jwt: string, url?: string) {
    if (this.isConnecting) return;
    const isCurrent = this.asker();
    this.jwtToken = jwt;
    this.isConnecting = true;
    this.emit(RTM_EVENT.CONNECTING);
    const byDefault = serverConfig.botServer;
    this.botUrl = url || byDefault.slice(0, byDefault.lastIndexOf('/'));
    try {
      const {data} = await botServer.post(`${this.botUrl}/dexaroapi/oAuth/token/jwtgrant`, {
        assertion: jwt,
        botInfo: this.botInfo,
      });
      if (!isCurrent()) return;
      this.userInfo = data.userInfo;
      this.authorization = data.authorization;
    } catch {
      if (!isCurrent()) return;
      this.isConnecting = false;
      this.emit(RTM_EVENT.ERROR);
      return;
    }
    this.configureSearchSDK();
    await this.getSettings();
  }

  configureSearchSDK() {
    this.searchSDK.initialize(this.customData, this.searchConfig, this.userInfo, this.authorization);
  }

  async getSettings(): Promise<false | void> {
    const {botInfo, authorization, jwtToken} = this;
    const isKnown = authorization?.token_type && authorization.accessToken && jwtToken;
    if (!isKnown || !botInfo?.searchIndexId || !botInfo.taskBotId) return false;
    const isCurrent = this.asker();
    const stream = `${botInfo.taskBotId}/${botInfo.searchIndexId}`;
    try {
      const {data} = await botServer.get(
        `${this.botUrl}/dexaroapi/searchsdk/stream/${stream}/getresultviewsettings`,
        {headers: {Authorization: authorizationHeader(authorization), auth: jwtToken}},
      );
      if (data?.settings && isCurrent()) this.resultViewSettings = data.settings;
    } catch {
      // Results are then drawn the plain way.
    }
  }

  /** Opens the conversation's socket, as soon as there is a grant. */
  initiSoketConnection = () => {
    this.mayAskAt = 0;
    this.openWhenGranted();
  };

  private openWhenGranted = () => {
    clearTimeout(this.retry);
    if (this.authorization) {
      void this.getRtmUrl();
      return;
    }
    if (this.jwtToken && !this.isConnecting && Date.now() >= this.mayAskAt) {
      this.mayAskAt = Date.now() + this.pause.next();
      void this.connectWithJwToken(this.jwtToken, this.botUrl);
    }
    this.retry = setTimeout(this.openWhenGranted, RETRY_MS);
  };

  async getRtmUrl() {
    const {authorization, botInfo} = this;
    if (!authorization) return;
    const isCurrent = this.asker();
    const opening = (this.opening = {});
    try {
      const {data} = await botServer.post(
        `${this.botUrl}/dexaroapi/rtm/start`,
        {botInfo},
        {headers: {Authorization: authorizationHeader(authorization)}},
      );
      if (isCurrent() && this.opening === opening) this.connect(data);
    } catch (failure) {
      if (!isCurrent() || this.opening !== opening) return;
      if (isAxiosError(failure) && failure.response?.status === 401) await this.renewGrant();
      this.reconnectLater();
    }
  }

  private async renewGrant() {
    this.isConnecting = false;
    if (this.jwtToken) await this.connectWithJwToken(this.jwtToken, this.botUrl);
  }

  private reconnectLater() {
    clearTimeout(this.retry);
    this.retry = setTimeout(() => this.checkSocketAndReconnect(), this.pause.next());
  }

  connect({url}: {url: string}) {
    const origin = this.botUrl!.replaceAll('https', 'wss');
    // A function, since "$" means something in a text that replaces.
    const socket = new WebSocket(url.replace(appSettings.botSocketPlaceholder, () => origin));
    const previous = this.webSocket;
    this.webSocket = socket;
    previous?.close();

    // Only the held socket speaks: a late frame or end of another one is no news.
    const isHeld = () => this.webSocket === socket;
    socket.onopen = () => {
      if (!isHeld()) return;
      this.pause.opened();
      this.emit(RTM_EVENT.ON_OPEN);
      this.setTimer();
      this.sendHeld();
    };
    socket.onmessage = ({data}) => {
      if (isHeld() && isForChat(data)) this.emit(RTM_EVENT.ON_MESSAGE, data);
    };
    socket.onerror = event => {
      if (isHeld()) this.emit(RTM_EVENT.ON_ERROR, (event as {message?: string}).message);
    };
    socket.onclose = ({reason}) => {
      if (this.closing === socket) {
        this.closing = undefined;
        this.emit(RTM_EVENT.ON_CLOSE, reason);
      } else if (isHeld()) {
        this.emit(RTM_EVENT.ON_CLOSE, reason);
        this.webSocket = undefined;
        this.reconnectLater();
      }
    };
  }

  setTimer() {
    const {webSocket} = this;
    clearInterval(this.timer);
    this.timer = setInterval(() => {
      if (webSocket?.readyState === WebSocket.OPEN) webSocket.send(JSON.stringify({type: 'ping'}));
      else clearInterval(this.timer);
    }, this.pingInterval);
  }

  /** Starts a new session where the user would notice that there is none. */
  reconnect() {
    clearInterval(this.timer);
    if (this.sessionActive && this.isNetWorkAvailable && this.appState === 'active') {
      this.initiSoketConnection();
    }
  }

  checkSocketAndReconnect() {
    if (!this.webSocket) this.reconnect();
  }

  /** Ends the conversation. */
  disconnect() {
    this.forgetConversation();
    this.closeSocket();
  }

  private forgetConversation() {
    clearTimeout(this.retry);
    this.opening = {};
    this.unsent = [];
  }

  private closeSocket() {
    const {webSocket} = this;
    if (!webSocket) return;
    clearInterval(this.timer);
    this.closing = webSocket;
    this.webSocket = undefined;
    webSocket.close();
  }

  /** What is said before the socket opens goes out then, as long as the conversation lasts. */
  send(frame: BuildFrame) {
    if (this.webSocket?.readyState === WebSocket.OPEN) this.webSocket.send(JSON.stringify(frame()));
    else if (this.sessionActive) this.unsent.push(frame);
  }

  private sendHeld() {
    for (const frame of this.unsent.splice(0)) this.send(frame);
  }

  async getBotHistory(): Promise<false | void> {
    const {botInfo, authorization, isConnecting} = this;
    const isKnown = isConnecting && authorization?.token_type && authorization.accessToken;
    if (!isKnown || !botInfo?.taskBotId) return false;
    const isCurrent = this.asker();
    try {
      const response = await botServer.get(`${this.botUrl}/api/1.1/botmessages/rtm`, {
        params: {botId: botInfo.taskBotId, limit: HISTORY_LENGTH, offset: 0, forward: true},
        headers: {Authorization: authorizationHeader(authorization)},
      });
      if (isCurrent()) this.emit(RTM_EVENT.GET_HISTORY, response, botInfo);
    } catch {
      // The conversation then begins anew.
    }
  }

  setSessionActive(isActive: boolean) {
    this.sessionActive = isActive;
  }
  setAppState(state: string) {
    this.appState = state;
  }
  setIsNetworkAvailable(isAvailable: boolean) {
    this.isNetWorkAvailable = isAvailable;
    // It would go on taking messages that nobody receives.
    if (!isAvailable) this.closeSocket();
  }
  getBotAccessToken = () => this.authorization?.accessToken;
  getResultViewSettings = () => this.resultViewSettings;
}

/** Neither the answer to a ping nor anything that cannot be read. */
function isForChat(frame: string) {
  try {
    return JSON.parse(frame)?.type !== 'pong';
  } catch {
    return false;
  }
}
