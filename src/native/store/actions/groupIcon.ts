import {typesNamed, type OnEnd} from '../reducer';

export const groupIconActionTypes = typesNamed('GROUP_ICON_UPDATE', 'GROUP_ICON_UPDATE_SUCCESSFUL');

/** An uploaded picture; an empty one takes the picture away. */
export type GroupIcon =
  | {
      type: 'link';
      val: {fileId: string; fileName: string; thumbnailURL: string; type: string; threadId: string};
    }
  | Record<string, never>;

/** The group is named by its server id. */
export const groupIconUpdate = (_params: {threadId: string}, payload: {logo: GroupIcon}, onEnd?: OnEnd) => ({
  type: groupIconActionTypes.GROUP_ICON_UPDATE,
  _params,
  payload,
  onEnd,
});
