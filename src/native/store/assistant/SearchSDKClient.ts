import type {AxiosRequestConfig} from 'axios';
import EventEmitter from 'eventemitter3';
import {timeUuid} from '@/lib/ids';
import {dismissKeyboard} from '@/platform/dismissKeyboard';
import {appSettings} from '@/platform/serverConfig';
import {
  CLIENT,
  userContext,
  type BotAuthorization,
  type BotUserInfo,
  type CustomData,
  type SearchConfig,
} from './config';
import type {RtmClient} from './RtmClient';
import type {SearchResponse} from './searchTypes';

const SHARED_EVENTS = {AUTHENTICATED: 'authenticated', GET_RESULT_VIEW_SETTINGS: 'result_view_settings'};

export const SEARCH_EVENT = {
  ...SHARED_EVENTS,
  ON_SEARCH_SUCCESS: 'uv_search_success',
  ON_SEARCH_FAILURE: 'uv_search_failure',
  GET_SEARCH_RESULTS: 'uv_search_results',
} as const;
export const SEARCH_EVENT_LIVE = {
  ...SHARED_EVENTS,
  ON_LIVE_SEARCH_SUCCESS: 'uv_live_search_success',
  ON_LIVE_SEARCH_FAILURE: 'uv_live_search_failure',
  GET_LIVE_SEARCH_RESULTS: 'uv_live_search_results',
} as const;
export const RECENT_SEARCH_EVENT = {
  ...SHARED_EVENTS,
  ON_RECENT_SEARCH_EVENT_SUCCESS: 'recent_search_success',
  ON_RECENT_SEARCH_EVENT_FAILURE: 'recent_search_failure',
  GET_RECENT_SEARCH_EVENT_RESULTS: 'recent_search_results',
} as const;

export interface SearchQuery {
  query?: string;
  /** The tab to search in, in the server's format: `facetValue` contains the id of the tab. */
  filter?: {fieldName: string; facetValue: string[]};
  /**
   * The caller's name for the tab. The result event contains it, so that the caller knows to which tab the
   * results belong.
   */
  key?: string;
  isLiveSearch?: boolean;
  sort?: {fieldName: string; order: string}[];
  pageNumber?: number;
  metaFilter?: unknown[];
  nextPageToken?: string;
}

export interface SearchResultEvent {
  data?: SearchResponse;
  key: string;
  pageNumber: number;
  filter?: SearchQuery['filter'];
}

export interface RecentSearches {
  recentSearches?: string[];
}

/**
 * Searches everything that the user may see. Results are emitted as events in the order of their arrival. To
 * find out to which search they belong, compare `key`, `pageNumber` and `filter`.
 */
export class SearchSDKClient extends EventEmitter {
  readonly maxNumOfResults = 20;
  readonly lang = 'en';
  readonly isDev = false;
  readonly client = CLIENT;
  customData?: CustomData;
  searchConfig?: SearchConfig;
  userInfo?: BotUserInfo;
  authorization?: BotAuthorization;
  userId?: string;
  streamId?: string;
  searchIndexId?: string;
  url?: string;
  jwt?: string;
  botInfo?: {chatBot: string; taskBotId: string; customData: ReturnType<typeof userContext>};

  /** `link` sends the requests with the user's access token. */
  constructor(private readonly link: Pick<RtmClient, 'request'>) {
    super();
  }

  /** Sets the user and the configuration for all searches. Without arguments, clears both. */
  initialize(
    customData?: CustomData,
    searchConfig?: SearchConfig,
    userInfo?: BotUserInfo,
    authorization?: BotAuthorization,
  ) {
    const isComplete = customData && searchConfig;
    this.customData = customData;
    this.searchConfig = searchConfig;
    this.userInfo = userInfo;
    this.authorization = authorization;
    this.userId = isComplete && userInfo?.userId;
    this.streamId = isComplete && searchConfig.streamId;
    this.searchIndexId = isComplete && searchConfig.indexId;
    this.url = isComplete && searchConfig.url;
    this.jwt = isComplete && searchConfig.jwt;
    this.botInfo = isComplete && {
      chatBot: searchConfig.name,
      taskBotId: searchConfig.streamId,
      customData: userContext(customData),
    };
  }

  getRecentSearches() {
    const {ON_RECENT_SEARCH_EVENT_SUCCESS, ON_RECENT_SEARCH_EVENT_FAILURE} = RECENT_SEARCH_EVENT;
    this.ask<RecentSearches>('recentSearches').then(
      data => this.emit(ON_RECENT_SEARCH_EVENT_SUCCESS, {data}),
      error => this.emit(ON_RECENT_SEARCH_EVENT_FAILURE, error),
    );
  }

  /**
   * Starts a search while the user is typing (`isLiveSearch`), a search in one tab (`filter`), or a full
   * search.
   */
  getLiveSearchResults(wish: SearchQuery) {
    const {isLiveSearch = false, key = '', pageNumber = 0, filter} = wish;
    const [success, failure] = isLiveSearch
      ? [SEARCH_EVENT_LIVE.ON_LIVE_SEARCH_SUCCESS, SEARCH_EVENT_LIVE.ON_LIVE_SEARCH_FAILURE]
      : [SEARCH_EVENT.ON_SEARCH_SUCCESS, SEARCH_EVENT.ON_SEARCH_FAILURE];
    const endpoint = isLiveSearch ? 'liveSearch' : filter ? 'advancedSearch' : 'search';
    this.ask<SearchResponse>(endpoint, wish).then(
      data => this.emit(success, {data, key, pageNumber, filter} satisfies SearchResultEvent),
      error => this.emit(failure, error),
    );
    dismissKeyboard();
  }

  private searchBody({query = '', filter, sort, pageNumber = 0, metaFilter, nextPageToken}: SearchQuery) {
    const {maxNumOfResults, userId, streamId, lang, isDev, client, botInfo} = this;
    return {
      query,
      queryType: !query && filter ? 'metaFilter' : 'relevanceWithMetaFilter',
      maxNumOfResults,
      userId,
      streamId,
      lang,
      isDev,
      filters: [],
      tabConfig: filter ? {filter} : null,
      messagePayload: {
        clientMessageId: timeUuid(),
        message: {body: query},
        resourceId: '/bot.message',
        timeDateDay: new Date().getDate(),
        currentPage: appSettings.webClient + client,
        meta: {timezone: 'Asia/Calcutta', locale: 'en-US'}, // the service supports no other values
        client,
        botInfo,
      },
      customData: botInfo?.customData,
      ...(sort && {sort}),
      ...(pageNumber > 0 && {pageNumber}),
      ...(nextPageToken && {pageToken: nextPageToken}),
      ...(metaFilter && {metaFilters: metaFilter}),
    };
  }

  private ask<Data>(endpoint: string, wish?: SearchQuery) {
    // A function, because these ids may only be known after `request` has got an access token.
    const describe = (): AxiosRequestConfig => {
      const {streamId, searchIndexId, jwt} = this;
      return {
        method: wish ? 'POST' : 'GET',
        url: `/dexaroapi/searchsdk/stream/${streamId}/${searchIndexId}/${endpoint}`,
        data: wish && this.searchBody(wish),
        headers: {auth: jwt},
      };
    };
    return this.link.request<Data>(describe, wish?.isLiveSearch);
  }
}
