/**
 * The codes of events. Socket events, push messages and the list of notifications contain them. "Only in
 * notifications" means that no socket event has the code. For codes with the same comment, the difference is
 * unknown.
 */
export type EventCode =
  // Messages
  | 'm' // a new message
  | 'mm' // a new message that mentions the user
  | 'mt' // a system message of a chat, such as "Ann left the chat"
  | 'me' // somebody has reacted to a message
  | 'zme' // a message was changed, for example because somebody has read it
  | 'med' // a message was edited, or the user has read messages on another device
  | 'md' // a message was recalled (deleted for everybody)
  | 'msd' // the user has deleted a message for themselves
  // Posts, and comments on documents
  | 'p' // a new post
  | 'pm' // a new post that mentions the user
  | 'pt' // a system message of a room, such as "Ann left the discussion"
  | 'pe' // a post was edited, or its reactions or its number of comments changed
  | 'pd' // a post was deleted
  | 'pr' // the user has read posts on another device
  // Comments on posts, and replies to comments on documents
  | 'pc' // a new comment
  | 'pcm' // a new comment; only in notifications
  | 'pem' // a new post or comment
  | 'pcr' // a reply to a comment
  | 'pcd' // a comment was deleted
  // Boards: chats, rooms, documents and tables
  | 'bc' // a new board
  | 'bam' // people were added to a board
  | 'baa' // the rights of a board's members were changed
  | 'bar' // somebody has left a board or was removed from it
  | 'bu' // a board was renamed or changed in another way
  | 'bne' // a board was changed
  | 'bms' // a board was changed
  | 'bsu' // a board was changed
  | 'btra' // about the content of a board, such as a row of a table; only in notifications
  | 'bd' // a board was deleted
  | 'bcd' // a board was deleted
  | 'zbr' // the user has read a board on another device
  | 'zbo' // the user has read a board on another device
  | 'zbu' // the user has marked a board as unread on another device
  // Workspaces
  | 'wsc' // a new workspace
  | 'wu' // a workspace was changed
  | 'wus' // the role of a member was changed
  | 'wen' // a workspace was changed
  | 'wac' // a workspace was changed, for example because somebody has joined it
  | 'wrm' // somebody has left a workspace or was removed from it
  | 'wd' // a workspace was deleted
  | 'wsa' // the user was added to a workspace; only in notifications
  // Reminders of messages and posts
  | 'r' // the user has set a reminder
  | 'zur' // a reminder is due or was removed
  // Meetings
  | 'emu' // a meeting was created or changed
  | 'emd' // a meeting was cancelled
  | 'zms' // a meeting starts soon; only in notifications
  | 'zceu' // a meeting was changed; only in notifications
  | 'zmr' // somebody has sent a meeting request; only in the list of notifications
  // Tasks; only in notifications
  | 'zta' // the user was assigned a task
  | 'ztdr'; // a task is due soon
