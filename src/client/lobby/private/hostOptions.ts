/*
 * Translates between the options that a host edits and the game configuration that the server
 * holds. The two directions must mirror each other, units included, or a host would get back other
 * options than were sent. In the configuration, an optional rule that is switched off is undefined
 * when it is read back.
 */
import { type GameConfig, switchedOff } from "../../../protocol/match/gameConfig";
import { GameMapSize } from "../../../protocol/vocabulary";
import { defaultOptions, type MatchOptions, optionsConfig } from "../options/matchOptions";

/**
 * An immunity of 5 minutes is sent as 3000 ticks, and 3000 ticks are read back as 5.
 */
const ticksPerMinute = 600;
const million = 1_000_000;

/** Converts the host's options into a game configuration for the server. */
export function hostGameConfig(options: MatchOptions): Partial<GameConfig> {
  // The order counts, since later entries win: switchedOff comes first and holds only where no
  // option sets the same key. Null, unlike undefined, survives JSON, so switching waterNukes off
  // reaches the server.
  return {
    ...switchedOff,
    ...optionsConfig(options),
    waterNukes: options.waterNukes || null,
    ...(options.spawnImmunity && {
      spawnImmunityDuration: (options.spawnImmunityValue ?? 0) * ticksPerMinute,
    }),
  };
}

/** Converts a configuration back into options, except the number of nations. */
export function hostOptions(config: GameConfig): MatchOptions {
  // A rule is on if its value is not undefined, so an immunity of 0 stays switched on with the
  // value 0. Starting gold of 2,500,000 becomes 2.5.
  const { maxTimerValue, spawnImmunityDuration, goldMultiplier, startingGold } = config;
  return {
    ...defaultOptions,
    selectedMap: config.gameMap,
    compactMap: config.gameMapSize === GameMapSize.Compact,
    selectedDifficulty: config.difficulty,
    gameMode: config.gameMode,
    teamCount: config.playerTeams ?? defaultOptions.teamCount,
    bots: config.bots,
    instantBuild: config.instantBuild,
    waterNukes: config.waterNukes === true,
    randomSpawn: config.randomSpawn,
    donateGold: config.donateGold,
    donateTroops: config.donateTroops,
    infiniteGold: config.infiniteGold,
    infiniteTroops: config.infiniteTroops,
    disabledUnits: config.disabledUnits ?? [],
    maxTimer: maxTimerValue !== undefined,
    maxTimerValue,
    spawnImmunity: spawnImmunityDuration !== undefined,
    spawnImmunityValue: spawnImmunityDuration && spawnImmunityDuration / ticksPerMinute,
    goldMultiplier: goldMultiplier !== undefined,
    goldMultiplierValue: goldMultiplier,
    startingGold: startingGold !== undefined,
    startingGoldValue: startingGold && startingGold / million,
  };
}
