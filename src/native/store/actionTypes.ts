export const commonActionTypes = {
  TOAST_MESSAGE: 'TOAST_MESSAGE',
} as const;

type Family<Name extends string, Suffix extends string> = {readonly [S in Suffix]: `${Name}_${S}`};

/**
 * Returns the action types of one feature. For example, `createActionTypes('ACCOUNT').REQUEST` is
 * "ACCOUNT_REQUEST".
 */
export function createActionTypes<Name extends string>(
  name: Name,
): Family<Name, 'REQUEST' | 'SUCCESS' | 'FAILURE'>;
export function createActionTypes<Name extends string, Suffix extends string>(
  name: Name,
  suffixes: readonly Suffix[],
): Family<Name, Suffix>;
export function createActionTypes(
  name: string,
  suffixes: readonly string[] = ['REQUEST', 'SUCCESS', 'FAILURE'],
): object {
  return Object.fromEntries(suffixes.map(suffix => [suffix, `${name}_${suffix}`]));
}

export const actionTypeGroups = {
  ACCOUNT: createActionTypes('ACCOUNT'),
  ACTIVE_SEGMENT: createActionTypes('ACTIVE_SEGMENT', ['SET']),
  GET_MESSAGES_AT: createActionTypes('GET_MESSAGES_AT'),
  ITEM_SYNC: createActionTypes('ITEM_SYNC', ['START']),
  NOTIFICATIONS_COUNT: createActionTypes('NOTIFICATIONS_COUNT'),
  READ_NOTIFICATION: createActionTypes('READ_NOTIFICATION'),
  FIND_ONE_TO_ONE: createActionTypes('FIND_ONE_TO_ONE'),
};

/**
 * The action types of the `native` slice, which holds the state of screens, such as loaders and the search
 * text.
 */
export const nativeActionTypes = {
  SET_SEARCH_HEADER_TEXT: 'SET_SEARCH_HEADER_TEXT',
  SET_SHARE_EXTENSION_DATA: 'SET_SHARE_EXTENSION_DATA',
  SET_UNIVERSAL_SEARCH_FILTER_DATA: 'SET_UNIVERSAL_SEARCH_FILTER_DATA',
  SET_EXCEPTION_LIST: 'SET_EXCEPTION_LIST',
  TOGGLE_EXCEPTION_LIST_ITEM: 'TOGGLE_EXCEPTION_LIST_ITEM',
  NATIVE_LOADER: 'NATIVE_LOADER',
  UPDATE_NEW_WS_REQ_BODY: 'UPDATE_NEW_WS_REQ_BODY',
} as const;

/** The keys of the loaders in the `native` slice. Each loader is shown while its request is running. */
export const loaderKeys = {
  INITIAL_SYNC: 'INITIAL_SYNC',
  LOADING_MORE_BOARDS: 'LOADING_MORE_BOARDS',
  LOADING_MORE_WS: 'LOADING_MORE_WS',
  CHECK_EMAIL_AVAILABILITY_LOADER: 'CHECK_EMAIL_AVAILABILITY_LOADER',
} as const;
export type LoaderKey = keyof typeof loaderKeys;
