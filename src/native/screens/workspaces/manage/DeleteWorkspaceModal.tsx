import type {Ref} from 'react';
import {ConfirmSheet} from '@/components/ConfirmSheet';

export const DeleteWorkspaceModal = (props: {ref: Ref<ConfirmSheet>}) => (
  <ConfirmSheet
    {...props}
    question="Are you sure? Do you really want to delete this workspace?"
    action="Yes, Delete Workspace"
  />
);
