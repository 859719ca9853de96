import type {Reaction, ReactionType} from '@/database';
import type {ReactionRequest} from '@/store/actions/requestBodies';

export type {ReactionType};

/**
 * The reactions that users can choose. If a user has given several, `ownReaction` returns the last one in
 * this order.
 */
export const PICKER_REACTIONS: readonly ReactionType[] = ['like', 'unlike', 'laugh', 'sad', 'anger'];

type Lists = Partial<Record<ReactionType, readonly Reaction[]>>;
export type ReactionCounts = Partial<Record<`${ReactionType}Count`, number>>;

const hasReacted = (item: Lists, reaction: ReactionType, userId?: string) =>
  !!userId && !!item[reaction]?.some(one => one.userId === userId);

export const ownReaction = (item: Lists, userId?: string): ReactionType | undefined =>
  PICKER_REACTIONS.findLast(reaction => hasReacted(item, reaction, userId));

/** Returns the counts in the order in which they are shown. */
export const reactionCounts = (item: ReactionCounts): Required<ReactionCounts> => ({
  sadCount: item.sadCount ?? 0,
  shockCount: item.shockCount ?? 0,
  likeCount: item.likeCount ?? 0,
  laughCount: item.laughCount ?? 0,
  angerCount: item.angerCount ?? 0,
  unlikeCount: item.unlikeCount ?? 0,
});

/** Builds the request for a tap on a reaction. A second tap removes the reaction. */
export const reactionRequest = (item: Lists, reaction: ReactionType, userId?: string): ReactionRequest => ({
  emotion: hasReacted(item, reaction, userId) ? {remove: reaction} : {add: reaction},
});
