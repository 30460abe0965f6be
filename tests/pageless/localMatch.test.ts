/*
 * Plays a short single-player match on a simulated page, then proves that the same turns give the
 * same state hashes elsewhere. The record that the page uploads is first run again without a page,
 * with the page's hashes attached to its turns. That run is saved as a game record, which a second
 * page then replays. Each stage needs the result of the one before, so the whole chain is one
 * test.
 */
import { mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, it, vi } from "vitest";
import { FakeServices } from "../../src/client/api/testing/FakeServices";
import { MouseUpEvent } from "../../src/client/session/events/inputEvents";
import { SendHashEvent } from "../../src/client/session/events/intentEvents";
import { ReplaySpeedChangeEvent } from "../../src/client/session/events/screenEvents";
import type { LobbyConfig } from "../../src/client/session/LobbyConfig";
import { ReplaySpeedMultiplier } from "../../src/client/session/local/ReplaySpeedMultiplier";
import { joinLobby } from "../../src/client/session/match/joinLobby";
import { openMatchPage } from "../../src/client/session/match/testing/openMatchPage";
import type { GameView } from "../../src/client/session/view/GameView";
import { GameMapType, mapDirectory } from "../../src/protocol/maps";
import { GameRecordSchema } from "../../src/protocol/match/gameRecordSchema";
import type { GameStartInfo } from "../../src/protocol/match/gameStart";
import { GameEnv, ServerConfig } from "../../src/protocol/site/serverConfig";
import { testGameConfig } from "../../src/simulation/testing/testConfig";
import { localMaps } from "../../tools/match/localMaps";
import { readRecord, saveRecord } from "../../tools/match/records";
import { runMatch } from "../../tools/match/runMatch";

const map = GameMapType.TheBox;
const serverConfig = new ServerConfig(GameEnv.Dev);
const startInfo: GameStartInfo = {
  gameID: "pagegame",
  lobbyCreatedAt: 0,
  config: testGameConfig({ gameMap: map, bots: 30, nations: 5 }),
  players: [{ clientID: "client01", username: "Alice" }],
};

/**
 * Serves the map files from the local copy under the paths that the page requests. The returned
 * object also keeps the requests, where the test later finds the uploaded record.
 */
async function openServices(): Promise<FakeServices> {
  const services = new FakeServices();
  const files = (await localMaps(map)).getMapData(map);
  const folder = `/maps/${mapDirectory(map)}`;
  return services
    .on(`${folder}/manifest.json`, () => files.manifest())
    .on(`${folder}/map.bin`, async () => new Response(await files.mapBin()))
    .on(`${folder}/map4x.bin`, async () => new Response(await files.map4xBin()));
}

/** Opens a match on a page, and plays it at the highest speed. */
function openMatch(settings: Partial<LobbyConfig>) {
  const { eventBus, page, views } = openMatchPage();
  // Hashes by tick. A Map keeps the order of insertion, on which the comparison at the end of the
  // test relies.
  const hashes = new Map<number, number>();
  eventBus.on(SendHashEvent, ({ tick, hash }) => hashes.set(tick, hash));
  const lobby = { gameID: "pagegame", serverConfig, cosmetics: {}, turnstileToken: null };
  const leave = joinLobby(
    eventBus,
    { ...lobby, playerName: "Alice", ...settings },
    () => {},
    () => {},
    page,
  );
  eventBus.emit(new ReplaySpeedChangeEvent(ReplaySpeedMultiplier.fastest));
  // Until the page has made its view, ticks() gives undefined, which fails the expectation, so
  // waitFor just tries again.
  const untilTick = (tick: number) =>
    vi.waitFor(() => expect(views[0]?.ticks()).toBeGreaterThanOrEqual(tick), {
      timeout: 60_000,
      interval: 5,
    });
  // Uses the view and the tile's map coordinates as the mouse position, so it may only be called
  // after untilTick.
  const click = (tile: number) =>
    eventBus.emit(new MouseUpEvent(views[0].x(tile), views[0].y(tile)));
  return { page, views, hashes, leave, untilTick, click };
}

/**
 * Returns the lowest matching tile number, so the same state gives the same tile. It throws if
 * there is none, so that no click goes to a wrong place.
 */
function findTile(game: GameView, isWanted: (tile: number) => boolean): number {
  for (let tile = 0; tile < game.width() * game.height(); tile++) if (isWanted(tile)) return tile;
  throw new Error("no such tile");
}

it("plays the same match with a page and without", { timeout: 180_000 }, async () => {
  vi.spyOn(console, "log").mockImplementation(() => {});
  vi.spyOn(console, "info").mockImplementation(() => {});
  const folder = await mkdtemp(join(tmpdir(), "quellmark-page-"));
  const services = await openServices();

  const played = openMatch({ gameStartInfo: startInfo });
  await played.untilTick(20);
  const [game] = played.views;
  // Searching from the middle avoids the edge of the map, where the lowest tile numbers are.
  const middle = game.ref(game.width() >> 1, game.height() >> 1);
  played.click(
    findTile(game, (tile) => tile > middle && game.isLand(tile) && !game.hasOwner(tile)),
  );
  await played.untilTick(110);
  const me = game.myPlayer();
  const owned = me?.numTilesOwned() ?? 0;
  expect(owned).toBeGreaterThan(0);
  // The second click needs free land that touches the player's own, so that the territory can grow
  // by tick 400.
  played.click(
    findTile(
      game,
      (tile) =>
        game.isLand(tile) &&
        !game.hasOwner(tile) &&
        game.neighbors(tile).some((next) => game.ownerID(next) === me?.smallID()),
    ),
  );
  await played.untilTick(400);
  expect(me?.numTilesOwned()).toBeGreaterThan(owned);
  // During a running match, leave() refuses and returns false; only the forced call leaves. The
  // finished replay at the end can be left without force.
  expect(played.leave()).toBe(false);
  expect(played.leave(true)).toBe(true);
  expect(played.hashes.size).toBeGreaterThanOrEqual(40);

  const upload = services.requests.find(({ url }) => url.includes("archive_singleplayer_game"));
  const file = join(folder, "record.json");
  await writeFile(file, (await upload?.text()) ?? "");
  const script = await readRecord(file);
  // Turns without a hash from the page get undefined. The count of compared hashes below must
  // equal the number the page sent, so a hash that is attached to no turn makes the test fail.
  const turns = script.turns?.map((turn) => ({
    ...turn,
    hash: played.hashes.get(turn.turnNumber),
  }));
  const rerun = await runMatch({ ...script, turns }, Number.POSITIVE_INFINITY, () => {});
  expect(rerun.log).toMatchObject({ comparedHashes: played.hashes.size, firstDifference: null });

  await saveRecord(file, rerun);
  const gameRecord = GameRecordSchema.parse(JSON.parse(await readFile(file, "utf8")));
  // The second page gets its start information from the saved record, not from the constant above,
  // so that the record alone must be enough.
  const replay = openMatch({ gameRecord, gameStartInfo: gameRecord.info });
  await replay.untilTick(rerun.log.turns.length);
  // The player may have left the first page before it ran the last turns.
  expect([...replay.hashes].slice(0, played.hashes.size)).toEqual([...played.hashes]);
  expect(replay.page.showErrorModal).not.toHaveBeenCalled();
  expect(replay.leave()).toBe(true);
  await rm(folder, { recursive: true });
});
