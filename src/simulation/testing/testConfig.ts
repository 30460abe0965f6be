/*
 * Supplies settings for tests: `testGameConfig` gives the plain record, and `testConfig` wraps it
 * in the `Config` that the rules read.
 */
import { GameMapType } from "../../protocol/maps";
import type { GameConfig } from "../../protocol/match/gameConfig";
import { GameEnv, ServerConfig } from "../../protocol/site/serverConfig";
import { Difficulty, GameMapSize, GameMode, GameType } from "../../protocol/vocabulary";
import { Config } from "../rules/Config";

/** A singleplayer free-for-all without bots and nations. `settings` replace the defaults. */
export function testGameConfig(settings: Partial<GameConfig> = {}): GameConfig {
  // `settings` is spread last so that it wins. A key that is present but undefined also replaces
  // its default.
  return {
    gameMap: GameMapType.World,
    gameMapSize: GameMapSize.Normal,
    gameMode: GameMode.FFA,
    gameType: GameType.Singleplayer,
    difficulty: Difficulty.Medium,
    nations: "disabled",
    bots: 0,
    donateGold: true,
    donateTroops: true,
    infiniteGold: false,
    infiniteTroops: false,
    instantBuild: false,
    randomSpawn: false,
    ...settings,
  };
}

/**
 * Uses the server settings of the development environment.
 */
export function testConfig(settings: Partial<GameConfig> = {}): Config {
  return new Config(new ServerConfig(GameEnv.Dev), testGameConfig(settings));
}
