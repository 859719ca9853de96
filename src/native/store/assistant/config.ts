import axios from 'axios';
import {isIOS} from '@/platform/flags';
import {homeActionTypes} from '../actions/home';
import {apiClient} from '../api';
import {dispatch} from '../storeRef';

/** How the assistant's server knows this app. */
export const CLIENT = isIOS ? 'ios' : 'android';

/** For the assistant's server, which is not the app server: none of that one's tokens and refusals. */
export const botServer = axios.create({timeout: 60_000});

export interface CustomData {
  zmUId?: string;
  zmToken?: string;
  [more: string]: unknown;
}
export interface SearchConfig {
  name: string;
  streamId: string;
  indexId: string;
  jwt: string;
  url?: string;
}
/** What the app server tells about the assistant. */
export interface SdkConfig {
  customData?: CustomData;
  searchSDK?: SearchConfig;
}

/** Asks the app server about the assistant. The store keeps the answer too. */
export async function fetchSdkConfig(): Promise<SdkConfig> {
  const {data} = await apiClient.get('/api/1.1/zv/users/:userId/sdk/config', {isQuiet: true});
  dispatch({type: homeActionTypes.JWT_TOKEN_SUCCESSFUL, payload: {...data, jwt: data}});
  return data;
}

export interface BotAuthorization {
  token_type: string;
  accessToken: string;
}
export interface BotUserInfo {
  userId: string;
}

export const authorizationHeader = ({token_type, accessToken}: BotAuthorization) =>
  `${token_type} ${accessToken}`;

export const userContext = ({zmUId, zmToken}: CustomData) => ({
  userContext: {userId: zmUId, accessToken: zmToken},
});
