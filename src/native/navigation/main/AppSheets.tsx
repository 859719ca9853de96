import {useEffect} from 'react';
import {ConfirmationModal, confirmationModalRef} from '@/components/ConfirmationModal';
import {WorkspaceOptionsModal, workspaceOptionsModalRef} from '@/components/options/WorkspaceOptionsModal';
import {EmojiDetailsModal, emojiDetailsModalRef} from '@/components/message/EmojiDetailsModal';
import {getCurrentScreenData, navigationRef} from '@/lib/navigationService';
import {MoreScreen, moreScreenRef} from '../more/MoreScreen';
import {ShareSheet} from './ShareSheet';

/** What was asked or shown for one screen doesn't stand above the next. */
function useClosingWithScreen() {
  useEffect(() => {
    let inFront = getCurrentScreenData()?.key;
    return navigationRef.current?.addListener('state', () => {
      const before = inFront;
      inFront = getCurrentScreenData()?.key;
      if (inFront === before) return;
      emojiDetailsModalRef.current?.close();
      workspaceOptionsModalRef.current?.close();
      confirmationModalRef.current?.screenChanged();
    });
  }, []);
}

/**
 * The sheets that any screen may open. They stand beside the stack of screens: a phone takes a covered screen out of
 * its window, and a sheet inside of it would never show.
 */
export function AppSheets() {
  useClosingWithScreen();
  return (
    <>
      <EmojiDetailsModal ref={emojiDetailsModalRef} />
      <WorkspaceOptionsModal ref={workspaceOptionsModalRef} />
      <ConfirmationModal ref={confirmationModalRef} />
      <ShareSheet />
      <MoreScreen ref={moreScreenRef} />
    </>
  );
}
