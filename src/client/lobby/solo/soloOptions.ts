/*
 * Derives two things from the options of a solo lobby: whether a win still earns a medal, and the
 * config with which the match starts.
 */
import type { GameConfig } from "../../../protocol/match/gameConfig";
import { GameMode, GameType } from "../../../protocol/vocabulary";
import { defaultOptions, type MatchOptions, optionsConfig } from "../options/matchOptions";

/** Whether a win earns no medal, because options other than the map and difficulty were changed. */
export function hasOptionsChanged(options: MatchOptions): boolean {
  // The nations are compared with a count carried by the options themselves, the bots with the
  // fixed default.
  return (
    options.nations !== options.defaultNationCount ||
    options.bots !== defaultOptions.bots ||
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

export function soloGameConfig(options: MatchOptions): GameConfig {
  const config = { ...optionsConfig(options), gameType: GameType.Singleplayer };
  // The key is written only when the option is on. Otherwise the result of `optionsConfig` gains
  // nothing but the game type.
  return options.waterNukes ? { ...config, waterNukes: true } : config;
}
