import axios from 'axios';
import {isIOS} from '@/platform/flags';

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
