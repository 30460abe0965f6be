/*
 * Runs a whole match in a test, from drawn rows to the updates for the page. `testStartInfo`
 * describes the players and settings, `drawnTerrain` prepares the map, and `testMatch` connects
 * both to a game runner. A test then advances the match turn by turn and reads the growing list of
 * outputs.
 */
import type { GameConfig } from "../../protocol/match/gameConfig";
import type { GameStartInfo } from "../../protocol/match/gameStart";
import type { GameUpdate, TickErrorRecord } from "../../protocol/match/gameUpdates";
import type { TurnIntent } from "../../protocol/match/intents";
import type { PreloadedTerrainMapData } from "../../protocol/match/terrain";
import { buildPreloadedTerrainMapData } from "../board/terrainMap";
import { createGameRunner } from "../match/createGameRunner";
import type { GameRunner } from "../match/GameRunner";
import { drawnMaps } from "./drawnMaps";
import { testGameConfig } from "./testConfig";

/**
 * Each client id also forms the name, so "a" plays as "The a". Without arguments, nobody takes
 * part.
 */
export function testStartInfo(
  clients: readonly string[] = [],
  config: Partial<GameConfig> = {},
): GameStartInfo {
  return {
    gameID: "testgame",
    lobbyCreatedAt: 0,
    config: testGameConfig(config),
    players: clients.map((clientID) => ({ clientID, username: `The ${clientID}` })),
  };
}

/**
 * The terrain contains no nations, whatever the settings say.
 */
export function drawnTerrain(rows: readonly string[]): PreloadedTerrainMapData {
  const { map, miniMap } = drawnMaps(rows);
  return buildPreloadedTerrainMapData({ nations: [], gameMap: map, miniGameMap: miniMap });
}

export interface TestMatch {
  runner: GameRunner;
  /** The updates for the page, one for each tick. */
  outputs: (GameUpdate | TickErrorRecord)[];
  /**
   * Queues the intents as the next turn and executes it at once. Without intents, it is an empty
   * turn.
   */
  turn(...intents: TurnIntent[]): void;
  /** Runs turns without intents. */
  idle(turns: number): void;
}

/** A complete match, as the worker runs it, with all automatic executions. */
export async function testMatch(
  rows: readonly string[],
  startInfo: GameStartInfo,
): Promise<TestMatch> {
  const outputs: TestMatch["outputs"] = [];
  // The runner reports through this callback, so errors of a tick end up in the same list as
  // normal updates.
  const runner = await createGameRunner(startInfo, drawnTerrain(rows), (output) =>
    outputs.push(output),
  );
  let turnNumber = 0;
  const turn = (...intents: TurnIntent[]) => {
    // Turns are numbered from 0 without gaps. The turn must be added first, so that `pendingTurns`
    // below counts it.
    runner.addTurn({ turnNumber: turnNumber++, intents });
    runner.executeNextTick(runner.pendingTurns());
  };
  return {
    runner,
    outputs,
    turn,
    idle(turns) {
      for (let i = 0; i < turns; i++) turn();
    },
  };
}
