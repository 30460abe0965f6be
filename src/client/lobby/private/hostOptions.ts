import type { GameConfig } from "../../../protocol/match/gameConfig";
import { GameMapSize } from "../../../protocol/vocabulary";
import { nationsToConfigValue } from "../options/computerPlayers";
import { type SoloOptions, singlePlayerDefaults } from "../solo/soloOptions";

/** What the host of a private lobby can set. */
export interface HostOptions extends SoloOptions {
  donateGold: boolean;
  donateTroops: boolean;
  spawnImmunity: boolean;
  /** In minutes. */
  spawnImmunityValue?: number;
}

export const hostDefaults: Readonly<HostOptions> = {
  ...singlePlayerDefaults,
  donateGold: false,
  donateTroops: false,
  spawnImmunity: false,
};

const ticksPerMinute = 600;

/** The host's part of the match. What is left out is back at its rule. */
export function hostGameConfig(options: HostOptions): Partial<GameConfig> {
  const { maxTimerValue, spawnImmunityValue = 0, goldMultiplierValue, startingGoldValue } = options;
  const config: Partial<GameConfig> = {
    gameMap: options.selectedMap,
    gameMapSize: options.compactMap ? GameMapSize.Compact : GameMapSize.Normal,
    difficulty: options.selectedDifficulty,
    bots: options.bots,
    infiniteGold: options.infiniteGold,
    donateGold: options.donateGold,
    infiniteTroops: options.infiniteTroops,
    donateTroops: options.donateTroops,
    instantBuild: options.instantBuild,
    waterNukes: options.waterNukes || null,
    randomSpawn: options.randomSpawn,
    autoSpawnUnplacedHumans: !options.randomSpawn,
    gameMode: options.gameMode,
    disabledUnits: [...options.disabledUnits],
    playerTeams: options.teamCount,
    nations: nationsToConfigValue(options.nations, options.defaultNationCount),
  };
  if (options.spawnImmunity) config.spawnImmunityDuration = spawnImmunityValue * ticksPerMinute;
  if (options.maxTimer) config.maxTimerValue = maxTimerValue;
  if (options.goldMultiplier) config.goldMultiplier = goldMultiplierValue;
  if (options.startingGold && startingGoldValue !== undefined) {
    config.startingGold = Math.round(startingGoldValue * 1_000_000);
  }
  return config;
}
