/*
 * Checks the replies about timed events: the current event with its neighbours, and the ranking of
 * its players. A plain object of common fields is spread into both the event summary and the event
 * of a leaderboard, so a change there alters both replies. Start and end times pass through as
 * unchecked strings.
 */
import { z } from "zod";

export const EventRewardSchema = z.object({ rank: z.number(), coins: z.number() });
export type EventReward = z.infer<typeof EventRewardSchema>;

/**
 * `top` is required but may be empty. Neither the order of its ranks nor their uniqueness is
 * checked.
 */
export const EventRewardConfigSchema = z.object({
  top: z.array(EventRewardSchema),
  badgeTopN: z.number().optional(),
});
export type EventRewardConfig = z.infer<typeof EventRewardConfigSchema>;

/**
 * A closed list: an event with another status is rejected together with the reply around it.
 */
export const EventStatusSchema = z.enum(["scheduled", "live", "locked", "rewarded"]);
export type EventStatus = z.infer<typeof EventStatusSchema>;

/**
 * Kept as a plain object rather than a schema so that it can be spread. The two users differ in
 * `tier`, which is required in a summary and optional in a leaderboard.
 */
const eventFields = {
  id: z.string(),
  slug: z.string(),
  titleEn: z.string(),
  titleFa: z.string(),
  startsAt: z.string(),
  endsAt: z.string(),
  status: EventStatusSchema,
  rewardConfig: EventRewardConfigSchema.optional(),
};

export const EventSummarySchema = z.object({
  ...eventFields,
  tier: z.string(),
  secondsRemaining: z.number().optional(),
  secondsUntilStart: z.number().optional(),
  live: z.boolean().optional(),
  userRank: z.number().optional(),
  userPoints: z.number().optional(),
  pointsToNextRank: z.number().optional(),
  progressToNextRank: z.number().optional(),
});
export type EventSummary = z.infer<typeof EventSummarySchema>;

/**
 * `event` must be present, with null for no event; leaving the key out is an error. `scheduled`
 * and `recent` may be null or missing.
 */
export const ActiveEventsResponseSchema = z.object({
  event: EventSummarySchema.nullable(),
  scheduled: EventSummarySchema.nullish(),
  recent: EventSummarySchema.nullish(),
});
export type ActiveEventsResponse = z.infer<typeof ActiveEventsResponseSchema>;

export const EventLeaderboardEntrySchema = z.object({
  rank: z.number(),
  points: z.number(),
  pointsToNextRank: z.number().optional(),
  progressToNextRank: z.number().optional(),
  wins: z.number(),
  secondPlaces: z.number(),
  thirdPlaces: z.number(),
  eliminations: z.number(),
  survivalMinutes: z.number(),
  public_id: z.string(),
  username: z.string(),
});
export type EventLeaderboardEntry = z.infer<typeof EventLeaderboardEntrySchema>;

/**
 * `currentUserEntry` may be missing but not null, and it has the same shape as a row of `entries`.
 */
export const EventLeaderboardResponseSchema = z.object({
  event: z.object({ ...eventFields, tier: z.string().optional() }),
  entries: z.array(EventLeaderboardEntrySchema),
  currentUserEntry: EventLeaderboardEntrySchema.optional(),
});
export type EventLeaderboardResponse = z.infer<typeof EventLeaderboardResponseSchema>;
