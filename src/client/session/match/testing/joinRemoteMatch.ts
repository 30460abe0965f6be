/*
 * Builds the client's side of a remote match for tests. `joinRemoteMatch` opens a fake page,
 * serves a drawn map, joins the lobby and returns the mocks together with the transport. The test
 * then passes messages made by `start` and `live` to that transport, with `emptyTurns` as the
 * history of the match.
 */
import { vi } from "vitest";
import type {
  ServerMessage,
  ServerStartMessage,
} from "../../../../protocol/connection/serverMessages";
import { GameMapType, mapDirectory } from "../../../../protocol/maps";
import type { GameConfig } from "../../../../protocol/match/gameConfig";
import type { Turn } from "../../../../protocol/match/intents";
import { GameEnv, ServerConfig } from "../../../../protocol/site/serverConfig";
import { GameType } from "../../../../protocol/vocabulary";
import type { MapManifest } from "../../../../simulation/board/mapFiles";
import { drawnMaps, plains } from "../../../../simulation/testing/drawnMaps";
import { testStartInfo } from "../../../../simulation/testing/testMatch";
import { FakeServices } from "../../../api/testing/FakeServices";
import { emptyTurn } from "../intake/emptyTurns";
import { joinLobby } from "../joinLobby";
import { FakeTransport } from "./FakeTransport";
import { openMatchPage } from "./openMatchPage";

const map = GameMapType.World;

/**
 * Opens a page that joins a match as "client01", on a small map without water. The test plays the
 * server. Its file has to replace `Transport` by `FakeTransport` with `vi.mock`.
 */
export function joinRemoteMatch() {
  const surroundings = openMatchPage();
  const services = serveMap();
  const onPrestart = vi.fn();
  const onJoin = vi.fn();
  const lobby = {
    gameID: "testgame",
    serverConfig: new ServerConfig(GameEnv.Dev),
    cosmetics: {},
    turnstileToken: null,
    playerName: "Alice",
  };
  const leave = joinLobby(surroundings.eventBus, lobby, onPrestart, onJoin, surroundings.page);
  // Read after `joinLobby`, because each new `FakeTransport` overwrites `latest`. Read earlier, it
  // would be undefined or belong to a previous match.
  const transport = FakeTransport.latest;
  return { ...surroundings, services, transport, leave, onPrestart, onJoin };
}

function serveMap(): FakeServices {
  const { map: gameMap, miniMap } = drawnMaps(plains(40, 40));
  // The sizes have to fit the drawn map: 40 × 40 tiles, all land, are 1600. The mini map has half
  // of each side, so 20 × 20 = 400.
  const size = { width: 40, height: 40, num_land_tiles: 1600 };
  const mini = { width: 20, height: 20, num_land_tiles: 400 };
  const manifest: MapManifest = { name: map, map: size, map4x: mini, map16x: mini, nations: [] };
  const folder = `/maps/${mapDirectory(map)}`;
  return new FakeServices()
    .on(`${folder}/manifest.json`, manifest)
    .on(`${folder}/map.bin`, new Response(gameMap.terrainCopy()))
    .on(`${folder}/map4x.bin`, new Response(miniMap.terrainCopy()));
}

/**
 * Both ends are included: `emptyTurns(3, 5)` has length 5 - 3 + 1 = 3 and gives turns 3, 4 and 5.
 * If `last` is `first - 1`, the list is empty.
 */
export function emptyTurns(first: number, last: number): Turn[] {
  return Array.from({ length: last - first + 1 }, (_, i) => emptyTurn(first + i));
}

/**
 * `config` is spread after the default, so a test can replace the public game type too.
 */
export function start(turns: Turn[], config: Partial<GameConfig> = {}): ServerStartMessage {
  return {
    type: "start",
    turns,
    gameStartInfo: testStartInfo(["client01"], { gameType: GameType.Public, ...config }),
    lobbyCreatedAt: 0,
    myClientID: "client01",
  };
}

export function live(turnNumber: number): ServerMessage {
  return { type: "turn", turn: emptyTurn(turnNumber) };
}
