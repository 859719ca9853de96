import type {Ref} from 'react';
import {ConfirmSheet} from '../ConfirmSheet';

/** Asks whether to leave a group chat. */
export const LeaveChatModal = (props: {ref: Ref<ConfirmSheet>}) => (
  <ConfirmSheet {...props} question="Are you sure you want to leave chat?" action="Yes, Leave Chat" />
);
