import type {Ref} from 'react';
import {ConfirmSheet} from '../ConfirmSheet';

export const LeaveChatModal = (props: {ref: Ref<ConfirmSheet>}) => (
  <ConfirmSheet {...props} question="Are you sure you want to leave chat?" action="Yes, Leave Chat" />
);
