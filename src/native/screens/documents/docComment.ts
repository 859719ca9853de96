import {escape} from 'he';

/**
 * A comment on a document, or a reply to it, as the server sends it. It isn't saved in the local database.
 */
export interface DocComment {
  postId: string;
  /** The id that the author's device has created. */
  clientId?: string;
  /** The id of the document. */
  boardId: string;
  status?: 'open' | 'reopen' | 'close';
  /** The id of the user to whom the comment is assigned. */
  assignee?: string;
  commentCount?: number;
  /** "timeline" for an entry that no person has written. */
  postType?: string;
  author?: {id?: string; fN?: string; lN?: string; color?: string; icon?: string; profColour?: string};
  createdOn?: number | string;
  components?: {componentBody?: string}[];
  /** `hTxt` is the text that the author had selected in the document before writing the comment. */
  templateData?: {hTxt?: string};
}

/** Returns a typed text in the format of comments: HTML in which all entities are escaped a second time. */
export const commentBody = (text: string) => escape(escape(text.trim()).replaceAll('\n', '<br>'));

export const isWritten = ({postType}: DocComment) => postType !== 'timeline';

export const isOpen = ({status}: DocComment) => status === 'open' || status === 'reopen';

/** The tabs, in their order. A comment can be in two of them. */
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
