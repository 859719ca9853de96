import {Q, type Model} from '@nozbe/watermelondb';
import {openBoard} from '@/components/board/openBoard';
import {AccountManager, accountStore, databaseManager, tableNames, type Boards, type Posts} from '@/database';
import {navigate} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {followPush, showNotification, type PushMessage} from '@/platform/pushNotifications';

/** What a notification is about, as the server describes it. */
interface Descriptor {
  /** The kind of event. */
  t?: string;
  ed?: {boardId?: string; postId?: string; id?: string; type?: string};
}

const BOARD_EVENTS = ['m', 'mm', 'me', 'mt', 'med', 'md', 'p', 'pm', 'pem'];
const COMMENT_EVENTS = ['pc', 'pcm'];

function parsed<T>(text: unknown): T | undefined {
  try {
    return typeof text === 'string' ? (JSON.parse(text) ?? undefined) : undefined;
  } catch {
    return undefined;
  }
}

/** Shows the push messages that arrive and opens what a tapped one is about. */
export class NotificationService {
  /** Given callbacks, it also follows the device's token and the taps on notifications, until `stop`. */
  stop = () => {};

  constructor(onRegister?: (registration: {token: string}) => void, onTap?: (tap: PushMessage) => void) {
    if (onRegister && onTap) this.stop = followPush(token => onRegister({token}), onTap);
  }

  localNotif = async ({data, userInteraction}: PushMessage) => {
    if (userInteraction) return this.resolveNotifictionDataForAndroid(data.customdata, true);
    if (!data.content) return;
    const {title, body} = parsed<{title: string; body: string}>(data.content) ?? {
      title: 'Zolva-V2',
      body: data.content,
    };
    if (title && body) await showNotification(title, body, data);
  };

  /** Opens what the notification is about, also when it started the app. */
  async resolveNotifictionDataForAndroid(customdata?: string, isTap = false) {
    const descriptor = parsed<Descriptor>(customdata);
    if (!isTap || !descriptor) return;
    if (!databaseManager.active) {
      const {user, authorization} = await accountStore.getUserAndAuthInfo();
      if (!user || !authorization) return;
      AccountManager.prepareAccount(user, authorization);
    }

    const {t = '', ed = {}} = descriptor;
    if (COMMENT_EVENTS.includes(t)) {
      const post = await find<Posts>(tableNames.Posts, 'postId', ed.postId);
      if (post) navigate(ROUTE_NAMES.COMMENT_SECTION, {post, boardId: ed.boardId, isFromNotification: true});
      return;
    }
    if (!BOARD_EVENTS.includes(t)) return;
    const board = await find<Boards>(tableNames.Boards, '_id', ed.boardId);
    if (board) openBoard(board, {isFromNotification: true});
  }
}

async function find<T extends Model>(table: string, column: string, value?: string): Promise<T | undefined> {
  if (!value) return undefined;
  const [found] = await databaseManager.active.get<T>(table).query(Q.where(column, value)).fetch();
  return found;
}
