import type {ComponentPayload, ReactionType} from '@/database';

// The bodies of requests to the server. They are the payloads of actions.

export interface MuteRequest {
  /** When the mute ends, in epoch milliseconds. A time in the past ends the mute. */
  mute: number;
  on?: boolean;
}

export interface ReactionRequest {
  emotion: {add: ReactionType; remove?: undefined} | {remove: ReactionType; add?: undefined};
}

export interface ReminderRequest {
  resourceType: 'post' | 'message';
  resourceId: string;
  notificationMessage: string;
  /** The delay until the reminder is shown. */
  scheduleAfter?: {days: number; hours: number; minutes: number};
  resourceContext: {postId: string; topicId: string; teamId: string} | {msgId: string; boardId: string};
}

/**
 * Where to forward a message: to a board, or to people. For people, the server finds or creates their chat.
 */
export type ForwardDestination =
  | {boardId: string; boardType?: string; wsId?: string; to?: undefined}
  | {to: string[]; boardId?: undefined; boardType?: undefined};
/** A request that forwards messages or a single post. */
export interface ForwardRequest {
  forwardTo: ForwardDestination[];
  /** The server's ids of the messages, or of the post. */
  messages: string[];
  /**
   * The server's id of the chat that contains the messages. For a post, this is its `parentId`, or the id of its
   * room if it has none.
   */
  boardId: string;
  boardType?: string;
}

/** A message or post that is sent without being stored in the local database first. */
export interface WrittenBody {
  clientId?: string;
  components: readonly ComponentPayload[];
  linkPreviews?: unknown[];
  mentions?: unknown[];
  hashTag?: unknown[];
  classification?: string;
}
/** A new chat with its first message. */
export interface NewChatRequest {
  isOneToOne?: boolean;
  /** The id of the other person in a one-to-one chat. */
  contact?: string | null;
  thread: {members: {userId: string}[]; type: string; name?: string; listRecepients?: unknown[]};
  message: WrittenBody;
}

/**
 * A meeting to create or change. If somebody else has asked for this meeting, `mId` is the id of their
 * request.
 */
export interface EventBody {
  title: string;
  startTime?: number;
  endTime?: number;
  isAllDay: boolean;
  timeZone?: string;
  attendees: {emailId?: string; optional?: boolean}[];
  description?: string;
  rooms?: {id?: string}[];
  location?: {displayName: string};
  onlineMeeting?: object;
  recurrence?: object;
  mId?: string;
}
