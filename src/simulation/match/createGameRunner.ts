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
 * Creates a match that is ready for its first turn. The match changes the terrain of a preloaded
 * map. From a `MapSource` it gets a copy.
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

  // All player ids come from one generator. A change in the order of draws would change the match.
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
    // In the tutorial, the opponent is a trainer, which never attacks the beginner.
    game.addExecution(...aiControlledClientIDs.map((clientID) => new TrainerExecution(clientID)));
  }
  return runner;
}
