import {commonActionTypes} from '@/lib/actionTypes';
import type {ToastRequest} from '../actions/common';
import {createReducer, keepPayload} from '../reducer';

export type CommonState = {processedImage?: any; toastMessage?: ToastRequest | null};

export const common = createReducer<CommonState>(() => ({}), {
  [commonActionTypes.PROCESSED_IMAGE_URL]: keepPayload('processedImage'),
  [commonActionTypes.TOAST_MESSAGE]: keepPayload('toastMessage'),
});
