/** What the assistant's tab shows. */
export const TAB_STATES = {
  TAB_SEARCH_ACTION: 'TAB_SEARCH_ACTION',
  TAB_HEALP_ACTION: 'TAB_HEALP_ACTION',
  TAB_VANTU_ACTION: 'TAB_VANTU_ACTION',
  TAB_NOTIIFICATION_ACTION: 'TAB_NOTIIFICATION_ACTION',
} as const;

/** Every word between single blanks begins with a capital and goes on in small letters. */
export const convertTextToTitleCase = (text: string) =>
  text
    .split(' ')
    .map(word => word.charAt(0).toUpperCase() + word.slice(1).toLowerCase())
    .join(' ');
