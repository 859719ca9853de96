const OPTIONS = {
  edit: {text: 'Edit', icon: 'edit'},
  copy_url: {text: 'Copy', icon: 'Copy'},
  reminder: {text: 'Reminder', icon: 'Future'},
  comment: {text: 'Comment', icon: 'Comment_Icon'},
  forward: {text: 'Forward', icon: 'forward'},
  postInfo: {text: 'Post Info', icon: 'traceInfo'},
  delete: {text: 'Delete', icon: 'Delete_T'},
};
export type PostOptionId = keyof typeof OPTIONS;

const IN_ROOM: PostOptionId[] = ['edit', 'comment', 'postInfo', 'reminder', 'forward', 'copy_url', 'delete'];
const IN_COMMENTS: PostOptionId[] = ['postInfo', 'reminder', 'forward', 'copy_url', 'delete'];

function optionIds(isOwn: boolean, isEmail: boolean, fromCommentSection: boolean): PostOptionId[] {
  if (!isOwn)
    return fromCommentSection
      ? ['reminder', 'copy_url', 'forward']
      : ['reminder', 'comment', 'copy_url', 'forward'];
  const own = fromCommentSection ? IN_COMMENTS : IN_ROOM;
  return isEmail ? own.slice(1) : own;
}

/** The options that also work for a post that isn't sent yet. */
const UNSENT: PostOptionId[] = ['edit', 'copy_url', 'delete'];

interface Post {
  isOwn: boolean;
  isEmail: boolean;
  fromCommentSection: boolean;
  isUnsent?: boolean;
  canEdit?: boolean;
}

/** Returns the options for a post, in the order of the menu. */
export const postOptions = ({isOwn, isEmail, fromCommentSection, isUnsent = false, canEdit = true}: Post) =>
  optionIds(isOwn, isEmail, fromCommentSection)
    .filter(id => (!isUnsent || UNSENT.includes(id)) && (canEdit || id !== 'edit'))
    .map(id => ({id, ...OPTIONS[id]}));
