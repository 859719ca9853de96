import {previewActions} from '@/store/actions/preview';
import {dispatch, getState} from '@/store/storeRef';

/** The chosen quote goes with the message that is sent now; when that can't be stored, it can be given back. */
export function takeReply() {
  const {reply, replyPrivate} = getState().preview;
  dispatch(previewActions.replyTo());
  dispatch(previewActions.replyToPrivate());
  return {
    /** The local record of the quoted message. */
    id: reply || replyPrivate,
    giveBack() {
      const now = getState().preview;
      if (now.reply || now.replyPrivate) return;
      dispatch(previewActions.replyTo(reply));
      dispatch(previewActions.replyToPrivate(replyPrivate));
    },
  };
}
