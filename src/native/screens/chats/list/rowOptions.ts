import type {ThreadRow} from './threadRow';

/** The ids are those that the rows of option sheets know. */
export type RowOptionId = 'markAsUnread' | 'mute' | 'starConversation' | 'context' | 'delete' | 'leave';

export interface RowOption {
  id: RowOptionId;
  title: string;
  iconName: string;
  /** Of the button behind the row; without one, the option is in the menu alone. */
  color?: string;
}

type Offered = Pick<
  ThreadRow,
  'isDeleted' | 'isMuted' | 'isStarred' | 'isLinked' | 'removal' | 'unreadCount'
>;

/** What can be done with a chat or room from its row, in the order of the buttons behind it. */
export function rowOptions(row: Offered): RowOption[] {
  const {isDeleted, isMuted, isStarred, isLinked, removal, unreadCount} = row;
  const options: (RowOption | false)[] = [
    unreadCount > 0 && {id: 'markAsUnread', title: 'Mark As Read', iconName: 'Mark_As_Read'},
    {id: 'mute', title: isMuted ? 'Unmute' : 'Mute', iconName: '', color: '#07377F'},
    {id: 'starConversation', title: isStarred ? 'Unstar' : 'Star', iconName: '', color: '#0D6EFD'},
    isLinked && {id: 'context', title: 'Context', iconName: 'ContextIcon', color: '#5591E9'},
    removal === 'delete' && {id: 'delete', title: 'Delete', iconName: 'Delete_T', color: '#DD3646'},
    removal === 'leave' && {id: 'leave', title: 'Leave', iconName: 'LeaveConversation', color: '#DD3646'},
  ];
  return options.filter(option => !!option).filter(({id}) => !isDeleted || id === 'delete');
}
