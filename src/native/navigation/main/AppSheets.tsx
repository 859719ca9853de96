import {useEffect} from 'react';
import {ConfirmationModal, confirmationModalRef} from '@/components/ConfirmationModal';
import {WorkspaceOptionsModal, workspaceOptionsModalRef} from '@/components/options/WorkspaceOptionsModal';
import {EmojiDetailsModal, emojiDetailsModalRef} from '@/components/message/EmojiDetailsModal';
import {getCurrentScreenData, navigationRef} from '@/lib/navigationService';
import {AppUpdateDialog} from '@/screens/home/AppUpdateDialog';
import {MoreScreen, moreScreenRef} from '../more/MoreScreen';
import {ShareSheet} from './ShareSheet';

/** Closes the open sheets when another screen opens, because they belong to the previous one. */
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
 * The sheets that any screen can open, and the dialog for an update. They must not be inside a screen: phones
 * remove covered screens from the window, and a sheet inside such a screen would never be visible.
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
      <AppUpdateDialog />
    </>
  );
}
