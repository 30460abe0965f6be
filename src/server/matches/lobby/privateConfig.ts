/*
 * Holds the starting config of a private lobby and merges the changes of its creator into it. A
 * change is first parsed against the picked fields, then laid over the current config, and the
 * result is a new object.
 */
import { GameMapType } from "../../../protocol/maps";
import { type GameConfig, GameConfigSchema, switchedOff } from "../../../protocol/match/gameConfig";
import { Difficulty, GameMapSize, GameMode, GameType } from "../../../protocol/vocabulary";

/** The config of a new private lobby, until its creator changes it. */
export const firstPrivateConfig: GameConfig = {
  gameMap: GameMapType.World,
  gameMapSize: GameMapSize.Normal,
  gameType: GameType.Private,
  gameMode: GameMode.FFA,
  difficulty: Difficulty.Easy,
  nations: "default",
  bots: 400,
  infiniteGold: false,
  infiniteTroops: false,
  donateGold: false,
  donateTroops: false,
  instantBuild: false,
  randomSpawn: false,
  autoSpawnUnplacedHumans: true,
  disabledUnits: [],
  playerTeams: 2,
};

/** The fields that the creator of a private lobby can change. */
const ChoicesSchema = GameConfigSchema.pick({
  gameMap: true,
  gameMapSize: true,
  gameMode: true,
  playerTeams: true,
  difficulty: true,
  nations: true,
  bots: true,
  infiniteGold: true,
  infiniteTroops: true,
  donateGold: true,
  donateTroops: true,
  instantBuild: true,
  waterNukes: true,
  randomSpawn: true,
  autoSpawnUnplacedHumans: true,
  disabledUnits: true,
  maxTimerValue: true,
  spawnImmunityDuration: true,
  goldMultiplier: true,
  startingGold: true,
}).partial();

/**
 * Throws when a value does not fit the schema, so the caller's assignment never happens and the
 * lobby keeps its config.
 */
export function changePrivateConfig(config: GameConfig, change: Partial<GameConfig>): GameConfig {
  // The order matters: fields in `switchedOff` go back to its values on every change, unless the
  // change itself names them.
  return { ...config, ...switchedOff, ...ChoicesSchema.parse(change) };
}
