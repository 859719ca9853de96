import type {ComponentPayload, ReactionType} from '@/database';

// What the requests to the server carry, as their actions bring it.

export interface MuteRequest {
  /** When the mute ends, in epoch milliseconds; to unmute, a time that has passed. */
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
  /** How long after the request the reminder falls due. */
  scheduleAfter?: {days: number; hours: number; minutes: number};
  resourceContext: {postId: string; topicId: string; teamId: string} | {msgId: string; boardId: string};
}

/** A board, or people: their chat is found or made. */
export type ForwardDestination =
  | {boardId: string; boardType?: string; wsId?: string; to?: undefined}
  | {to: string[]; boardId?: undefined; boardType?: undefined};
/** Messages, or one post. */
export interface ForwardRequest {
  forwardTo: ForwardDestination[];
  /** By the server's ids. */
  messages: string[];
  /** Where they stand. */
  boardId: string;
  boardType?: string;
}

/** A message or post that is sent without a stored row. */
export interface WrittenBody {
  clientId?: string;
  components: readonly ComponentPayload[];
  linkPreviews?: unknown[];
  mentions?: unknown[];
  hashTag?: unknown[];
  classification?: string;
}
/** A chat that begins with a message. */
export interface NewChatRequest {
  isOneToOne?: boolean;
  /** Whom a one-to-one chat is with. */
  contact?: string | null;
  thread: {members: {userId: string}[]; type: string; name?: string; listRecepients?: unknown[]};
  message: WrittenBody;
}

/** A meeting; with `mId`, the answer to a request for it. */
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
