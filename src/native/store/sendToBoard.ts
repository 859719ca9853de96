import {generateId} from '@/lib/ids';
import {previewActions} from './actions/preview';
import {dispatch} from './storeRef';

/** Sends a text straight to a chat, with no local copy: the server's event brings it back. */
export function sendToBoard({text, boardId}: {text: string; boardId: string}) {
  const message = {
    components: [{componentId: generateId(6), componentType: 'text', componentBody: text}],
    linkPreviews: [],
    mentions: [],
    hashTag: [],
  };
  dispatch(previewActions.saveThread(message, boardId));
}
