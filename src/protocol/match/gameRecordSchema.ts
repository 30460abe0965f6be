import { z } from "zod";
import { PlayerCosmeticsSchema } from "../cosmetics/cosmetics";
import { CountSchema, IdSchema, listOf, UsernameSchema } from "../fieldSchemas";
import { GameConfigSchema } from "./gameConfig";
import { NationDifficultyTiersSchema } from "./gameStart";
import { type Turn, TurnSchema } from "./intents";
import { PlayerStatsRecordSchema } from "./playerStats";
import { WinnerSchema } from "./winner";

/** More than a day of play. A replay builds every turn up to the last one. */
const MAX_TURNS = 1_000_000;

export const GameRecordPlayerSchema = z.object({
  /** Known to the player and the archive; a record for everybody's eyes goes without. */
  persistentID: z.string().nullable().optional(),
  username: UsernameSchema,
  clientID: IdSchema,
  /** Absent for a player who did nothing that counts. */
  stats: PlayerStatsRecordSchema.optional(),
  cosmetics: PlayerCosmeticsSchema.optional(),
  clanTag: z.string().max(5).nullable().optional(),
});
export type GameRecordPlayer = z.infer<typeof GameRecordPlayerSchema>;

/** Times are in milliseconds since the epoch. */
export const GameRecordInfoSchema = z.object({
  gameID: IdSchema,
  lobbyCreatedAt: z.number(),
  lobbyFillTime: z.number(),
  config: GameConfigSchema,
  players: listOf(GameRecordPlayerSchema),
  start: z.number(),
  end: z.number(),
  /** In whole seconds. */
  duration: z.number(),
  /** Counts the empty turns, too. */
  num_turns: CountSchema.max(MAX_TURNS),
  winner: WinnerSchema.optional(),
  nationDifficultyTiers: NationDifficultyTiersSchema.optional(),
  aiControlledClientIDs: listOf(IdSchema).optional(),
});
export type GameRecordInfo = z.infer<typeof GameRecordInfoSchema>;

/** A finished match, complete enough to be played again. */
export const GameRecordSchema = z
  .object({
    info: GameRecordInfoSchema,
    version: z.string(),
    /** Turns with an intent or a hash. */
    turns: listOf(TurnSchema),
    /** The build that played the match; added by the archive. */
    gitCommit: z.string().optional(),
  })
  .refine(({ info, turns }) => areNumbered(turns, info.num_turns), {
    path: ["turns"],
    error: "Turns must be in order and within the match",
  });
export type GameRecord = z.infer<typeof GameRecordSchema>;

function areNumbered(turns: readonly Turn[], end: number): boolean {
  return turns.every(
    ({ turnNumber }, i) => turnNumber < (i + 1 < turns.length ? turns[i + 1].turnNumber : end),
  );
}
