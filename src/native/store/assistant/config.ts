import {isIOS} from '@/platform/flags';
import {homeActionTypes} from '../actions/home';
import {apiClient, createClient} from '../api';
import {dispatch} from '../storeRef';

/** The name of this app on the assistant's server. */
export const CLIENT = isIOS ? 'ios' : 'android';

/**
 * The HTTP client for the assistant's server. Unlike `apiClient`, it doesn't send the app server's access
 * token, and a 401 doesn't end the session.
 */
export const botServer = createClient();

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
/** The assistant's configuration, as the app server sends it. */
export interface SdkConfig {
  customData?: CustomData;
  searchSDK?: SearchConfig;
}

/** Loads the assistant's configuration, and also puts it into the store. */
export async function fetchSdkConfig(): Promise<SdkConfig> {
  const {data} = await apiClient.get<SdkConfig>('/api/1.1/zv/users/:userId/sdk/config', {isQuiet: true});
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
