import { z } from "zod";
import { AmountSchema, CountSchema, listOf, UuidSchema } from "../fieldSchemas";
import { GameMapType } from "../maps";
import {
  Difficulty,
  GameMapSize,
  GameMode,
  GameType,
  RankedType,
  teamSizeWords,
  UnitType,
} from "../vocabulary";

/** The limit for lists of humans. Matches have fewer. */
export const MAX_PLAYERS = 200;
/** The maximum number of bots, and also of nations. */
export const MAX_COMPUTER_PLAYERS = 400;
export const MAX_MATCH_MINUTES = 120;

/** The special rules of a public lobby. The page shows them as badges. */
export const PublicGameModifiersSchema = z.object({
  isCompact: z.boolean(),
  isRandomSpawn: z.boolean(),
  isCrowded: z.boolean(),
  isHardNations: z.boolean(),
  startingGold: CountSchema.optional(),
  waterNukes: z.boolean().optional(),
});
export type PublicGameModifiers = z.infer<typeof PublicGameModifiersSchema>;

/** The settings of a match. The rules have a default for every absent field. */
export const GameConfigSchema = z.object({
  gameMap: z.enum(GameMapType),
  difficulty: z.enum(Difficulty),
  donateGold: z.boolean(),
  donateTroops: z.boolean(),
  gameType: z.enum(GameType),
  gameMode: z.enum(GameMode),
  rankedType: z.enum(RankedType).optional(),
  gameMapSize: z.enum(GameMapSize),
  publicGameModifiers: PublicGameModifiersSchema.optional(),
  nations: z.union([
    z.int().min(1).max(MAX_COMPUTER_PLAYERS),
    z.literal("default"),
    z.literal("disabled"),
  ]),
  bots: CountSchema.max(MAX_COMPUTER_PLAYERS),
  infiniteGold: z.boolean(),
  infiniteTroops: z.boolean(),
  instantBuild: z.boolean(),
  /** Ships find their paths without a graph of the water. */
  disableNavMesh: z.boolean().optional(),
  /** Nuclear blasts turn land into water. */
  waterNukes: z.boolean().nullable().optional(),
  randomSpawn: z.boolean(),
  autoSpawnUnplacedHumans: z.boolean().optional(),
  maxPlayers: AmountSchema.optional(),
  /** The time limit of the match, in minutes. */
  maxTimerValue: z.int().min(1).max(MAX_MATCH_MINUTES).optional(),
  /** In ticks. */
  spawnImmunityDuration: CountSchema.optional(),
  disabledUnits: listOf(z.enum(UnitType), Object.keys(UnitType).length).optional(),
  /** Limited, because the start of a match creates every team. */
  playerTeams: z.union([CountSchema.min(2).max(1000), z.enum(teamSizeWords)]).optional(),
  goldMultiplier: z.number().min(0.1).max(1000).optional(),
  startingGold: CountSchema.max(1_000_000_000).optional(),
  /** In coins, like the prizes and the bonus below. */
  entryFee: CountSchema.optional(),
  guaranteedWinnerNetPrize: CountSchema.optional(),
  /** The duel challenge that led to this match. */
  challengeId: z.string().optional(),
  /** If set, only these players may join. */
  allowedPersistentIds: listOf(UuidSchema, 1000).optional(),
  prepaidEntry: z.boolean().optional(),
  housePrizePoolBonus: CountSchema.max(10_000).optional(),
});
export type GameConfig = z.infer<typeof GameConfigSchema>;

/**
 * The host's form leaves these fields out if their options are off. The server then removes its
 * values, and the host's page waits for that.
 */
export const switchedOff = {
  maxTimerValue: undefined,
  spawnImmunityDuration: undefined,
  goldMultiplier: undefined,
  startingGold: undefined,
};
