import type {BoardFilesPage} from '@/lib/boardFiles';
import {nothing} from '@/lib/empty';
import {typesNamed} from '../reducer';

export const fileActionTypes = typesNamed(
  'GetBoardFiles',
  'GetBoardFiles_SUCCESSFUL',
  'GetBoardFiles_FAILURE',
  'GetBoardFiles_LOADING',
  'DOWNLOAD_ATTACHMENT',
);
const types = fileActionTypes;

type Fields = Record<string, any>;

/** Actions for the files of chats and rooms. */
export const fileActions = {
  /** `onPage` hears the page, or nothing when it failed; a newer request for the same board takes its place. */
  getBoardFiles: (
    _params: {boardId: string; nextPageToken?: string | -1},
    payload?: Fields,
    onPage: (page?: BoardFilesPage) => void = nothing,
  ) => ({type: types.GetBoardFiles, _params, payload, onPage}),
  downloadAtatchment: (
    _params: {messageId: string; componentFileId: string},
    callBack?: (answer?: any) => void,
  ) => ({type: types.DOWNLOAD_ATTACHMENT, _params, callBack}),
};
