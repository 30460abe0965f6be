import { z } from "zod";
import {
  EventRewardConfigSchema,
  EventRewardSchema,
  type EventStatus,
} from "../../protocol/services/events";

const TimeSchema = z.iso.datetime({ offset: true });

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
    rewardConfig: EventRewardConfigSchema.extend({ top: z.array(EventRewardSchema.strict()) })
      .strict()
      .optional(),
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
