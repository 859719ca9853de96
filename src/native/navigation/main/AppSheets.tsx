import {ConfirmationModal, confirmationModalRef} from '@/components/ConfirmationModal';
import {WorkspaceOptionsModal, workspaceOptionsModalRef} from '@/components/WorkspaceOptionsModal';
import {EmojiDetailsModal, emojiDetailsModalRef} from '@/components/message/EmojiDetailsModal';
import {MoreScreen, moreScreenRef} from '../more/MoreScreen';
import {ShareSheet} from './ShareSheet';

/**
 * The sheets that any screen may open. They stand beside the stack of screens: a phone takes a covered screen out of
 * its window, and a sheet inside of it would never show.
 */
export const AppSheets = () => (
  <>
    <EmojiDetailsModal ref={emojiDetailsModalRef} />
    <WorkspaceOptionsModal ref={workspaceOptionsModalRef} />
    <ConfirmationModal ref={confirmationModalRef} />
    <ShareSheet />
    <MoreScreen ref={moreScreenRef} />
  </>
);
