/*
 * Defines the options that the setup page edits, their starting values and their translation into
 * a match configuration. The page keeps a switch and its number as two fields, and `optionsConfig`
 * joins them: a number goes into the configuration only if its switch is on.
 */
import { GameMapType } from "../../../protocol/maps";
import { type GameConfig, MAX_COMPUTER_PLAYERS } from "../../../protocol/match/gameConfig";
import {
  Difficulty,
  GameMapSize,
  GameMode,
  type TeamCountConfig,
  type UnitType,
} from "../../../protocol/vocabulary";
import { nationsToConfigValue } from "./computerPlayers";

/** The options of a match that a player sets up. */
export interface MatchOptions {
  /**
   * With `useRandomMap` on, this is the map that was drawn, and it is the one sent as `gameMap`.
   */
  selectedMap: GameMapType;
  useRandomMap: boolean;
  selectedDifficulty: Difficulty;
  gameMode: GameMode;
  teamCount: TeamCountConfig;
  bots: number;
  nations: number;
  /** The number of nations that the map has by default. 0 until the map is loaded. */
  defaultNationCount: number;
  instantBuild: boolean;
  waterNukes: boolean;
  randomSpawn: boolean;
  donateGold: boolean;
  donateTroops: boolean;
  infiniteGold: boolean;
  infiniteTroops: boolean;
  compactMap: boolean;
  /**
   * This switch and the three below each have a separate number, which may be undefined even while
   * the switch is on.
   */
  maxTimer: boolean;
  /** In minutes. */
  maxTimerValue?: number;
  spawnImmunity: boolean;
  /** In minutes. */
  spawnImmunityValue?: number;
  goldMultiplier: boolean;
  goldMultiplierValue?: number;
  startingGold: boolean;
  /** In millions. */
  startingGoldValue?: number;
  disabledUnits: readonly UnitType[];
}

/**
 * Copy this before changing anything. A spread copy still shares the `disabledUnits` array, so
 * replace that array instead of adding to it.
 */
export const defaultOptions: Readonly<MatchOptions> = {
  selectedMap: GameMapType.World,
  useRandomMap: false,
  selectedDifficulty: Difficulty.Easy,
  gameMode: GameMode.FFA,
  teamCount: 2,
  bots: MAX_COMPUTER_PLAYERS,
  nations: 0,
  defaultNationCount: 0,
  instantBuild: false,
  waterNukes: false,
  randomSpawn: false,
  donateGold: false,
  donateTroops: false,
  infiniteGold: false,
  infiniteTroops: false,
  compactMap: false,
  maxTimer: false,
  spawnImmunity: false,
  goldMultiplier: false,
  startingGold: false,
  disabledUnits: [],
};

/** The configuration that solo and private matches share. Missing fields mean defaults. */
export function optionsConfig(options: MatchOptions) {
  // Spreading false, undefined or 0 adds no field, so an option that is off or has no number is
  // left out. Starting gold goes from millions to whole units: 2.5 becomes 2500000, and 0.1234567
  // is rounded to 123457. Nations become "disabled" for 0 and "default" when they equal the map's
  // number. The array of units is copied, so the configuration does not share it with the options.
  const { maxTimerValue, goldMultiplierValue, startingGoldValue } = options;
  return {
    gameMap: options.selectedMap,
    gameMapSize: options.compactMap ? GameMapSize.Compact : GameMapSize.Normal,
    gameMode: options.gameMode,
    playerTeams: options.teamCount,
    difficulty: options.selectedDifficulty,
    bots: options.bots,
    nations: nationsToConfigValue(options.nations, options.defaultNationCount),
    infiniteGold: options.infiniteGold,
    infiniteTroops: options.infiniteTroops,
    donateGold: options.donateGold,
    donateTroops: options.donateTroops,
    instantBuild: options.instantBuild,
    randomSpawn: options.randomSpawn,
    autoSpawnUnplacedHumans: !options.randomSpawn,
    disabledUnits: [...options.disabledUnits],
    ...(options.maxTimer && maxTimerValue && { maxTimerValue }),
    ...(options.goldMultiplier && goldMultiplierValue && { goldMultiplier: goldMultiplierValue }),
    ...(options.startingGold &&
      startingGoldValue && { startingGold: Math.round(startingGoldValue * 1_000_000) }),
  } satisfies Partial<GameConfig>;
}
