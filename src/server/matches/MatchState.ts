import { z } from "zod";
import { PublicGameTypeSchema } from "../../protocol/connection/lobby";
import { GameConfigSchema } from "../../protocol/match/gameConfig";
import { GameStartInfoSchema } from "../../protocol/match/gameStart";
import { SeatRecordSchema } from "./seats/Seat";

/** What the next process needs to resume a match, besides the turns. */
export const MatchStateSchema = z.object({
  /** Another build may compute other states from the same turns. */
  gitCommit: z.string(),
  /** The worker in the address of the match. Missing in matches of old builds. */
  worker: z.number().optional(),
  createdAt: z.number(),
  /** The creator of a private lobby. */
  creatorId: z.string().optional(),
  /**
   * The owner of a private match, as `limitsOf` counts them: the match uses this owner's share of the
   * archive, and counts for the limit of empty matches.
   */
  archiveOwner: z.string().optional(),
  publicGameType: PublicGameTypeSchema.optional(),
  config: GameConfigSchema,
  /** All players of the lobby or the match, also those who were kicked. */
  seats: z.array(SeatRecordSchema),
  /** When the lobby closes. Undefined while the host has not decided this. */
  startsAt: z.number().optional(),
  /** Undefined until the match has started. */
  startInfo: GameStartInfoSchema.optional(),
  startedAt: z.number().optional(),
  /** The team of each client id. Undefined until all players have spawned. */
  teams: z.record(z.string(), z.string()).optional(),
});
export type MatchState = z.infer<typeof MatchStateSchema>;
