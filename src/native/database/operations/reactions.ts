import type {Reaction, ReactionType} from '../types';
import {columnValues, type Values} from './writing';

export const REACTION_TYPES: ReactionType[] = ['like', 'unlike', 'laugh', 'sad', 'anger', 'shock'];
export const REACTION_FIELDS = {plain: REACTION_TYPES.map(type => `${type}Count`), json: REACTION_TYPES};

/** All reactions to a message or post, as the server counts them. */
export type ReactionRecord = Partial<Record<ReactionType, Reaction[]>> &
  Partial<Record<`${ReactionType}Count`, number>>;

/** A reminder as the server answers it; without a time it was taken off. */
export interface ScheduledReminder {
  userId: string;
  scheduledOn?: number;
}

export const reactionValues = (reactions: ReactionRecord): Values =>
  columnValues(REACTION_FIELDS, {...reactions});

export const reminderValues = ({userId, scheduledOn}: ScheduledReminder): Values => ({
  remind: JSON.stringify([{userId, remindAt: scheduledOn}]),
});
