import { z } from "zod";
import {
  EventRewardConfigSchema,
  EventRewardSchema,
  type EventStatus,
} from "../../protocol/services/events";

const TimeSchema = z.iso.datetime({ offset: true });

const PrizesSchema = z
  .array(EventRewardSchema.extend({ rank: z.int().min(1), coins: z.int().min(1) }).strict())
  .refine((prizes) => new Set(prizes.map(({ rank }) => rank)).size === prizes.length, {
    error: "Two prizes have the same rank.",
  });

/**
 * An event as the operator writes it. Refuses unknown fields, since a misspelt one would cost the
 * winners their prizes.
 */
export const PlannedEventSchema = z
  .strictObject({
    id: z.string().min(1).max(100),
    titleEn: z.string(),
    titleFa: z.string().default(""),
    startsAt: TimeSchema,
    endsAt: TimeSchema,
    /** The tier whose matches bring points. Pages support only this one. */
    tier: z.literal("public_10").default("public_10"),
    rewardConfig: EventRewardConfigSchema.extend({ top: PrizesSchema }).strict().optional(),
  })
  .refine(({ startsAt, endsAt }) => Date.parse(startsAt) < Date.parse(endsAt), {
    error: "An event must end after its start.",
  });
export type PlannedEvent = z.infer<typeof PlannedEventSchema>;

export function statusOf({ startsAt, endsAt }: PlannedEvent, isRewarded: boolean): EventStatus {
  const now = Date.now();
  if (now < Date.parse(startsAt)) return "scheduled";
  if (now < Date.parse(endsAt)) return "live";
  return isRewarded ? "rewarded" : "locked";
}
