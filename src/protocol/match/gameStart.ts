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

/** By nation id. */
export const NationDifficultyTiersSchema = recordOf(
  IdSchema,
  z.enum(Difficulty),
  MAX_COMPUTER_PLAYERS,
);

/** All that a simulation needs besides the turns. */
export const GameStartInfoSchema = z.object({
  gameID: IdSchema,
  lobbyCreatedAt: z.number(),
  config: GameConfigSchema,
  /** The humans. A local game puts its own player first. */
  players: listOf(PlayerRecordSchema),
  nationDifficultyTiers: NationDifficultyTiersSchema.optional(),
  /** Seats of humans that the computer plays. */
  aiControlledClientIDs: listOf(IdSchema).optional(),
  tutorial: z.object({ key: z.string().min(1).max(32) }).optional(),
});
export type GameStartInfo = z.infer<typeof GameStartInfoSchema>;
