import {escape} from 'he';

/** A comment on a document, or a reply to one, as the server sends it. It is never stored here. */
export interface DocComment {
  postId: string;
  /** The id that its writer's device gave it. */
  clientId?: string;
  /** The document's board. */
  boardId: string;
  status?: 'open' | 'reopen' | 'close';
  /** The person it is assigned to. */
  assignee?: string;
  commentCount?: number;
  /** "timeline" marks an entry of the system's own. */
  postType?: string;
  author?: {id?: string; fN?: string; lN?: string; color?: string; icon?: string; profColour?: string};
  createdOn?: number | string;
  components?: {componentBody?: string}[];
  /** The passage of the document that it is about. */
  templateData?: {hTxt?: string};
}

/** A typed text as comments are kept: as HTML, and that with its references encoded. */
export const commentBody = (text: string) => escape(escape(text.trim()).replaceAll('\n', '<br>'));

export const isWritten = ({postType}: DocComment) => postType !== 'timeline';

export const isOpen = ({status}: DocComment) => status === 'open' || status === 'reopen';

/** The tabs, in their order. A comment can stand in two of them. */
export const DOC_TABS = [
  {icon: 'Open', title: 'Open', holds: isOpen},
  {
    icon: 'Contacts',
    title: 'Assigned to me',
    holds: ({assignee}: DocComment, userId?: string) => !!userId && assignee === userId,
  },
  {icon: 'Checked', title: 'Resolved', holds: ({status}: DocComment) => status === 'close'},
];

export function replyCountText(count = 0): string | undefined {
  if (count < 1) return undefined;
  return `${count} ${count === 1 ? 'reply' : 'replies'}`;
}
