import {commonActionTypes} from '@/lib/actionTypes';
import type {ToastRequest} from '../actions/common';
import {createReducer, keepPayload} from '../reducer';

export type CommonState = {toastMessage?: ToastRequest | null};

export const common = createReducer<CommonState>(() => ({}), {
  [commonActionTypes.TOAST_MESSAGE]: keepPayload('toastMessage'),
});
