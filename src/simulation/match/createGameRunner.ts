import type { GameStartInfo } from "../../protocol/match/gameStart";
import type { PreloadedTerrainMapData } from "../../protocol/match/terrain";
import { GameEnv, serverConfigForEnv } from "../../protocol/site/serverConfig";
import { stringHash } from "../../protocol/textHash";
import { PlayerType } from "../../protocol/vocabulary";
import { TrainerExecution } from "../ai/TrainerExecution";
import { SeededRandom } from "../basics/SeededRandom";
import type { MapSource } from "../board/mapFiles";
import { loadTerrainMap, terrainMapFromPreloaded } from "../board/terrainMap";
import { PlayerInfo } from "../model/PlayerInfo";
import { Config } from "../rules/Config";
import { createGame } from "./createGame";
import { nationDifficultyTiers } from "./difficultyTiers";
import { ExecutionManager } from "./ExecutionManager";
import { GameRunner, type RunnerOutput } from "./GameRunner";
import { createNationRoster } from "./nationRoster";

/**
 * A match that is ready for its first turn. A preloaded map becomes part of it; maps
 * from a source stay as they are.
 */
export async function createGameRunner(
  startInfo: GameStartInfo,
  maps: MapSource | PreloadedTerrainMapData,
  output: (output: RunnerOutput) => void,
  gameEnv: string = GameEnv.Dev,
): Promise<GameRunner> {
  const { gameID, config: gameConfig, players, aiControlledClientIDs = [], tutorial } = startInfo;
  const terrain =
    "getMapData" in maps
      ? await loadTerrainMap(gameConfig.gameMap, gameConfig.gameMapSize, maps)
      : terrainMapFromPreloaded(maps);

  // One stream of chance for everybody's ids: the order of these draws is part of the rules.
  const random = new SeededRandom(stringHash(gameID));
  const humans = players.map(
    ({ username, clientID, isLobbyCreator }) =>
      new PlayerInfo(username, PlayerType.Human, clientID, random.nextID(), isLobbyCreator),
  );
  const nations = createNationRoster(gameConfig, terrain.nations, humans.length, random);
  const nationIDs = nations.map((nation) => nation.playerInfo.id);

  const game = createGame({
    humans,
    nations,
    map: terrain.gameMap,
    miniMap: terrain.miniGameMap,
    config: new Config(serverConfigForEnv(gameEnv), gameConfig, {
      nationDifficultyTiers: nationDifficultyTiers(startInfo, nationIDs),
    }),
    teamSpawnAreas: terrain.teamGameSpawnAreas,
  });
  const runner = new GameRunner(game, new ExecutionManager(game, gameID), output, {
    gameID,
    aiControlledClientIDs: tutorial ? [] : aiControlledClientIDs,
  });
  runner.init();
  if (tutorial) {
    // Whoever learns the game needs another opponent than whoever plays it.
    game.addExecution(...aiControlledClientIDs.map((clientID) => new TrainerExecution(clientID)));
  }
  return runner;
}
