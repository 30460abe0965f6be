import { z } from "zod";
import { PlayerCosmeticsSchema } from "../cosmetics/cosmetics";
import { CountSchema, IdSchema, listOf, UsernameSchema } from "../fieldSchemas";
import { GameConfigSchema, MAX_PLAYERS } from "./gameConfig";
import { NationDifficultyTiersSchema } from "./gameStart";
import { type Turn, TurnSchema } from "./intents";
import { PlayerStatsRecordSchema } from "./playerStats";
import { WinnerSchema } from "./winner";

/** More than a day of play. Limited, because a replay creates every turn. */
const MAX_TURNS = 1_000_000;

export const GameRecordPlayerSchema = z.object({
  /** Private. Only the player's own records and the archive have it. */
  persistentID: z.string().nullable().optional(),
  username: UsernameSchema,
  clientID: IdSchema,
  /** Absent if nothing was counted for the player. */
  stats: PlayerStatsRecordSchema.optional(),
  cosmetics: PlayerCosmeticsSchema.optional(),
  clanTag: z.string().max(5).nullable().optional(),
});
export type GameRecordPlayer = z.infer<typeof GameRecordPlayerSchema>;

/** All times are in milliseconds since the epoch. */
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
  /** Includes empty turns. */
  num_turns: CountSchema.max(MAX_TURNS),
  winner: WinnerSchema.optional(),
  nationDifficultyTiers: NationDifficultyTiersSchema.optional(),
  aiControlledClientIDs: listOf(IdSchema, MAX_PLAYERS).optional(),
});
export type GameRecordInfo = z.infer<typeof GameRecordInfoSchema>;

/** A finished match, with all data that a replay needs. */
export const GameRecordSchema = z
  .object({
    info: GameRecordInfoSchema,
    version: z.string(),
    /** Only turns with an intent or a hash. */
    turns: listOf(TurnSchema),
    /** The build with which the match was played. The archive adds it. */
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
