import { z } from "zod";
import { PublicGameTypeSchema } from "../../protocol/connection/lobby";
import { GameConfigSchema } from "../../protocol/match/gameConfig";
import { GameStartInfoSchema } from "../../protocol/match/gameStart";
import { SeatRecordSchema } from "./seats/Seat";

/** What a match needs to go on in another process. Its turns are kept beside it. */
export const MatchStateSchema = z.object({
  /** The build that began it: another one may come to other states. */
  gitCommit: z.string(),
  /** The players' pages have it in their addresses. Old matches don't tell. */
  worker: z.number().optional(),
  createdAt: z.number(),
  /** Who made a private lobby. */
  creatorId: z.string().optional(),
  /** Whose share of the archive the record of a private match takes. */
  archiveOwner: z.string().optional(),
  publicGameType: PublicGameTypeSchema.optional(),
  config: GameConfigSchema,
  /** Whoever waits in the lobby or plays, and who was sent away. */
  seats: z.array(SeatRecordSchema),
  /** When the lobby is to close, as far as that is settled. */
  startsAt: z.number().optional(),
  /** Once the match has begun. */
  startInfo: GameStartInfoSchema.optional(),
  startedAt: z.number().optional(),
  /** By client id, once everybody has a place on the map. */
  teams: z.record(z.string(), z.string()).optional(),
});
export type MatchState = z.infer<typeof MatchStateSchema>;
