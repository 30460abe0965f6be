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

export function isRunning({ startsAt, endsAt }: PlannedEvent, now = Date.now()): boolean {
  return Date.parse(startsAt) <= now && now < Date.parse(endsAt);
}

export function statusOf(event: PlannedEvent, isRewarded: boolean): EventStatus {
  if (isRunning(event)) return "live";
  if (Date.parse(event.startsAt) > Date.now()) return "scheduled";
  return isRewarded ? "rewarded" : "locked";
}
