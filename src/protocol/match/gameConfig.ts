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

/** More humans than play in any match. */
export const MAX_PLAYERS = 200;
/** The most tribes and the most nations. */
export const MAX_COMPUTER_PLAYERS = 400;
export const MAX_MATCH_MINUTES = 120;

/** What makes a public lobby special; shown as badges. */
export const PublicGameModifiersSchema = z.object({
  isCompact: z.boolean(),
  isRandomSpawn: z.boolean(),
  isCrowded: z.boolean(),
  isHardNations: z.boolean(),
  startingGold: CountSchema.optional(),
  waterNukes: z.boolean().optional(),
});
export type PublicGameModifiers = z.infer<typeof PublicGameModifiersSchema>;

/** A match as chosen in its lobby. An absent field leaves the choice to the rules. */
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
  /** Leaves the ships' navigation graph as it was when water tiles change. */
  disableNavMesh: z.boolean().optional(),
  /** Nuclear blasts turn land into water. */
  waterNukes: z.boolean().nullable().optional(),
  randomSpawn: z.boolean(),
  autoSpawnUnplacedHumans: z.boolean().optional(),
  maxPlayers: AmountSchema.optional(),
  /** In minutes. */
  maxTimerValue: z.int().min(1).max(MAX_MATCH_MINUTES).optional(),
  /** In ticks. */
  spawnImmunityDuration: CountSchema.optional(),
  disabledUnits: listOf(z.enum(UnitType), Object.keys(UnitType).length).optional(),
  /** Every team is built at the start, so a lobby cannot ask for a billion of them. */
  playerTeams: z.union([CountSchema.min(2).max(1000), z.enum(teamSizeWords)]).optional(),
  goldMultiplier: z.number().min(0.1).max(1000).optional(),
  startingGold: CountSchema.max(1_000_000_000).optional(),
  /** In coins, like the prizes below. */
  entryFee: CountSchema.optional(),
  guaranteedWinnerNetPrize: CountSchema.optional(),
  /** The duel that this match decides. */
  challengeId: z.string().optional(),
  /** Where it is given, nobody else may join. */
  allowedPersistentIds: listOf(UuidSchema, 1000).optional(),
  prepaidEntry: z.boolean().optional(),
  housePrizePoolBonus: CountSchema.max(10_000).optional(),
});
export type GameConfig = z.infer<typeof GameConfigSchema>;

/**
 * The host's form leaves these out when their option is off. The server then drops what it had, and
 * the host's page waits until it has done so.
 */
export const switchedOff = {
  maxTimerValue: undefined,
  spawnImmunityDuration: undefined,
  goldMultiplier: undefined,
  startingGold: undefined,
};
