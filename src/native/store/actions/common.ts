import {commonActionTypes as types} from '@/lib/actionTypes';

export type ToastRequest = {
  severity: 'success' | 'failure' | 'error';
  detail: string;
  life: number;
  align?: 'center';
};

export const commonActions = {
  setToastMessage: (payload: ToastRequest) => ({type: types.TOAST_MESSAGE, payload}),
  resetToastMessage: () => ({type: types.TOAST_MESSAGE, payload: null}),
  processLinkImage: (payload: any) => ({type: types.PROCESS_IMAGE_URL, payload}),
  loader: (payload: any) => ({type: types.LOADER, payload}),
  setActiveTab: (payload: any) => ({type: types.ACTIVE_TAB, payload}),
  setActiveWsId: (payload: any) => ({type: types.ACTIVE_WS_ID, payload}),
};
