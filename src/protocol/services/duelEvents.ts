import { z } from "zod";
import { DeploymentSlotSchema } from "../site/serverEnv";

/** Messages of the socket for duels. */

export const DuelHeartbeatSchema = z.object({
  type: z.literal("heartbeat"),
  /** Whether the page is in a multiplayer match, or joins one. */
  inGame: z.boolean(),
});
export type DuelHeartbeat = z.infer<typeof DuelHeartbeatSchema>;

const challengeFields = { challengeId: z.string().optional() };

export const DuelEventMessageSchema = z.discriminatedUnion("type", [
  /** Both players have accepted the duel and are online. */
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
  /** The opponent of this match wants a rematch. */
  z.object({ type: z.literal("rematch-waiting"), matchId: z.string().optional() }),
]);
export type DuelEventMessage = z.infer<typeof DuelEventMessageSchema>;
