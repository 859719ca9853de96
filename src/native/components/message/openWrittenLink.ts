import {openLink, originOf} from '@/platform/links';
import {serverConfig} from '@/platform/serverConfig';
import {homeActions} from '@/store/actions/home';
import {dispatch} from '@/store/storeRef';
import {tellNotOpened} from '../board/openBoard';
import {openBoardType, tellNoAccess} from './openBoardType';
import {isInternal, type UnfurlData} from './unfurl';

/** Opens the room, table or workspace of a link in the app, if the server says that the user may see it. */
export function openObjectLink(url: string, openOther?: () => void) {
  const open = (answer: UnfurlData) => {
    if (answer.hasAccess === true) openBoardType(answer);
    else if (openOther && !isInternal(answer)) openOther();
    else tellNoAccess();
  };
  dispatch(homeActions.getUnForURL({url}, open, openOther ?? tellNotOpened));
}

/**
 * Opens a link from a text. A link to the app's own server can open a room, table or workspace in the app.
 */
export function openWrittenLink(address: string) {
  const openPage = () => void openLink(address);
  if (originOf(address) === originOf(serverConfig.appServer)) openObjectLink(address, openPage);
  else openPage();
}
