import { z } from "zod";
import { DeploymentSlotSchema } from "../site/serverEnv";

/** What crosses the socket on which a player hears of their duels. */

export const DuelHeartbeatSchema = z.object({
  type: z.literal("heartbeat"),
  /** In a match with others, and so not to be called to a duel. */
  inGame: z.boolean(),
});
export type DuelHeartbeat = z.infer<typeof DuelHeartbeatSchema>;

const challengeFields = { challengeId: z.string().optional() };

export const DuelEventMessageSchema = z.discriminatedUnion("type", [
  /** Both have accepted and are there. */
  z.looseObject({
    type: z.literal("duel-ready-prompt"),
    challengeId: z.string().min(1),
    opponentDisplayName: z.string().optional(),
    opponentElo: z.number().optional(),
  }),
  z.object({ type: z.literal("duel-ready-dismiss"), ...challengeFields }),
  z.object({ type: z.literal("duel-forfeited"), ...challengeFields }),
  z.object({
    type: z.literal("duel-join-aborted"),
    ...challengeFields,
    gameId: z.string().optional(),
  }),
  z.object({
    type: z.literal("match-assignment"),
    ...challengeFields,
    gameId: z.string(),
    deploymentSlot: DeploymentSlotSchema.optional().catch(undefined),
  }),
  z.object({ type: z.literal("duel-inbox-updated") }),
  /** The opponent of that match wants another one. */
  z.object({ type: z.literal("rematch-waiting"), matchId: z.string().optional() }),
]);
export type DuelEventMessage = z.infer<typeof DuelEventMessageSchema>;
