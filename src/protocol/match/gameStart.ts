import { z } from "zod";
import { PlayerCosmeticsSchema } from "../cosmetics/cosmetics";
import { IdSchema, listOf, recordOf, UsernameSchema } from "../fieldSchemas";
import { Difficulty } from "../vocabulary";
import { GameConfigSchema, MAX_COMPUTER_PLAYERS } from "./gameConfig";

export const PlayerRecordSchema = z.object({
  clientID: IdSchema,
  username: UsernameSchema,
  cosmetics: PlayerCosmeticsSchema.optional(),
  isLobbyCreator: z.boolean().optional(),
});
export type PlayerRecord = z.infer<typeof PlayerRecordSchema>;

/** The difficulty of each nation, by nation id. */
export const NationDifficultyTiersSchema = recordOf(
  IdSchema,
  z.enum(Difficulty),
  MAX_COMPUTER_PLAYERS,
);

/** All data that a simulation needs, except the turns. */
export const GameStartInfoSchema = z.object({
  gameID: IdSchema,
  lobbyCreatedAt: z.number(),
  config: GameConfigSchema,
  /** All humans. In a local game, the local player is the first. */
  players: listOf(PlayerRecordSchema),
  nationDifficultyTiers: NationDifficultyTiersSchema.optional(),
  /** The humans for whom the computer plays. */
  aiControlledClientIDs: listOf(IdSchema).optional(),
  tutorial: z.object({ key: z.string().min(1).max(32) }).optional(),
});
export type GameStartInfo = z.infer<typeof GameStartInfoSchema>;
