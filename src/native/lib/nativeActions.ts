import {nativeActionTypes as types, type LoaderKey} from './actionTypes';
import {emptyArray} from './empty';

type Fields = Record<string, any>;

export const nativeActions = {
  setNativeLoader: (key: LoaderKey, value: boolean | null = null) => ({
    type: types.NATIVE_LOADER,
    payload: {key, value},
  }),
  setSearchHeaderText: (text = '') => ({type: types.SET_SEARCH_HEADER_TEXT, payload: text}),
  setShareExtensionData: (items: any[] = emptyArray) => ({
    type: types.SET_SHARE_EXTENSION_DATA,
    payload: items,
  }),
  setNoNetworkHeight: (height = 0) => ({type: types.SET_NO_NETWORK_HEIGHT, payload: height}),
  setUniversalSearchFilterData: (list: Fields | any[] = emptyArray) => ({
    type: types.SET_UNIVERSAL_SEARCH_FILTER_DATA,
    payload: list,
  }),
  setSearchHeaderMode: (isSearching = false) => ({
    type: types.SET_SEARCH_HEADER_MODE,
    payload: isSearching,
  }),
  searchHeaderSubmitAction: (isSubmitted?: boolean) => ({
    type: types.SET_SEARCH_SUBMIT_ACTION,
    payload: isSubmitted,
  }),
  searchHeaderCancelAction: (isCancelled = false) => ({
    type: types.SET_SEARCH_CANCEL_ACTION,
    payload: isCancelled,
  }),
  setExceptionList: (members?: any[]) => ({type: types.SET_EXCEPTION_LIST, payload: members}),
  toggleExceptionListItem: (memberId?: string) => ({
    type: types.TOGGLE_EXCEPTION_LIST_ITEM,
    payload: memberId,
  }),
  /** Merges fields into the workspace being made; without any, starts it anew. */
  setNewWSReqBody: (fields: Fields | null = null) => ({
    type: types.UPDATE_NEW_WS_REQ_BODY,
    payload: fields,
  }),
  setPostId: (postId?: string) => ({type: types.SET_POST_ID, postId}),
  setCommentId: (commentId?: string) => ({type: types.SET_COMMENT_ID, commentId}),
};
