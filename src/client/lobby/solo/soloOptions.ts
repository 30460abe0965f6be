import { GameMapType } from "../../../protocol/maps";
import type { GameConfig } from "../../../protocol/match/gameConfig";
import {
  Difficulty,
  GameMapSize,
  GameMode,
  GameType,
  type TeamCountConfig,
  type UnitType,
} from "../../../protocol/vocabulary";
import { MOST_COMPUTER_PLAYERS, nationsToConfigValue } from "../options/computerPlayers";

/** What a player can set for a match alone. */
export interface SoloOptions {
  selectedMap: GameMapType;
  useRandomMap: boolean;
  selectedDifficulty: Difficulty;
  gameMode: GameMode;
  teamCount: TeamCountConfig;
  bots: number;
  nations: number;
  /** As many as the map has by itself; 0 until that is known. */
  defaultNationCount: number;
  instantBuild: boolean;
  waterNukes: boolean;
  randomSpawn: boolean;
  infiniteGold: boolean;
  infiniteTroops: boolean;
  compactMap: boolean;
  maxTimer: boolean;
  /** In minutes. */
  maxTimerValue?: number;
  goldMultiplier: boolean;
  goldMultiplierValue?: number;
  startingGold: boolean;
  /** In millions. */
  startingGoldValue?: number;
  disabledUnits: readonly UnitType[];
}

export const singlePlayerDefaults: Readonly<SoloOptions> = {
  selectedMap: GameMapType.World,
  useRandomMap: false,
  selectedDifficulty: Difficulty.Easy,
  gameMode: GameMode.FFA,
  teamCount: 2,
  bots: MOST_COMPUTER_PLAYERS,
  nations: 0,
  defaultNationCount: 0,
  instantBuild: false,
  waterNukes: false,
  randomSpawn: false,
  infiniteGold: false,
  infiniteTroops: false,
  compactMap: false,
  maxTimer: false,
  goldMultiplier: false,
  startingGold: false,
  disabledUnits: [],
};

/** Medals are for those who play by the usual rules, on whichever map. */
export function hasOptionsChanged(options: SoloOptions): boolean {
  return (
    options.nations !== options.defaultNationCount ||
    options.bots !== singlePlayerDefaults.bots ||
    options.infiniteGold ||
    options.infiniteTroops ||
    options.compactMap ||
    options.maxTimer ||
    options.instantBuild ||
    options.waterNukes ||
    options.randomSpawn ||
    options.goldMultiplier ||
    options.startingGold ||
    options.gameMode !== GameMode.FFA ||
    options.disabledUnits.length > 0
  );
}

/** A field that is left out leaves the choice to the rules. */
export function soloGameConfig(options: SoloOptions): GameConfig {
  const isTeamGame = options.gameMode === GameMode.Team;
  const config: GameConfig = {
    gameMap: options.selectedMap,
    gameMapSize: options.compactMap ? GameMapSize.Compact : GameMapSize.Normal,
    gameType: GameType.Singleplayer,
    gameMode: options.gameMode,
    playerTeams: options.teamCount,
    difficulty: options.selectedDifficulty,
    bots: options.bots,
    nations: nationsToConfigValue(options.nations, options.defaultNationCount),
    infiniteGold: options.infiniteGold,
    infiniteTroops: options.infiniteTroops,
    instantBuild: options.instantBuild,
    randomSpawn: options.randomSpawn,
    autoSpawnUnplacedHumans: !options.randomSpawn,
    donateGold: isTeamGame,
    donateTroops: isTeamGame,
    disabledUnits: [...options.disabledUnits],
  };
  const { maxTimerValue, goldMultiplierValue, startingGoldValue } = options;
  if (options.waterNukes) config.waterNukes = true;
  if (options.maxTimer && maxTimerValue !== undefined) {
    config.maxTimerValue = Math.min(120, Math.max(1, maxTimerValue));
  }
  if (options.goldMultiplier && goldMultiplierValue) config.goldMultiplier = goldMultiplierValue;
  if (options.startingGold && startingGoldValue !== undefined) {
    config.startingGold = Math.round(startingGoldValue * 1_000_000);
  }
  return config;
}
