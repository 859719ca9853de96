import {openLink, originOf} from '@/platform/links';
import {serverConfig} from '@/platform/serverConfig';
import {homeActions} from '@/store/actions/home';
import {dispatch} from '@/store/storeRef';
import {tellNotOpened} from '../board/openBoard';
import {openBoardType, tellNoAccess} from './openBoardType';
import {isInternal, type UnfurlData} from './unfurl';

/** Opens the room, table or workspace that a link names, once the server has said that the user may see it. */
export function openObjectLink(url: string, openOther?: () => void) {
  const open = (answer: UnfurlData) => {
    if (answer.hasAccess === true) openBoardType(answer);
    else if (openOther && !isInternal(answer)) openOther();
    else tellNoAccess();
  };
  dispatch(homeActions.getUnForURL({url}, open, openOther ?? tellNotOpened));
}

/** Opens a link that somebody wrote. Those to the own server may name something of the app. */
export function openWrittenLink(address: string) {
  const openPage = () => void openLink(address);
  if (originOf(address) === originOf(serverConfig.appServer)) openObjectLink(address, openPage);
  else openPage();
}
