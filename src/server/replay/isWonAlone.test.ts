/*
 * Plays whole single-player matches through packing, unpacking and replay, and checks whether
 * `isWonAlone` counts the player as the winner. A small map in a temporary folder stands in for
 * the site's files, so the replay loads it through `mapsIn` like any other. One case has no
 * nations and expects a win by attacking; the other has a nation and orders its takeover, which
 * `isWonAlone` filters out before the replay.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { buildGameRecord } from "../../protocol/match/gameRecord";
import type { Intent } from "../../protocol/match/intents";
import { Difficulty } from "../../protocol/vocabulary";
import { testGameConfig } from "../../simulation/testing/testConfig";
import { packRecord } from "../archive/packedRecord";
import { isWonAlone } from "./isWonAlone";
import { replayMatch } from "./replayMatch";

const size = 160;
const gameID = "testgame";
const clientID = "alice123";

/** Writes the files of a map without water, on which one nation lives. */
function writeMap(): string {
  const folder = mkdtempSync(join(tmpdir(), "quellmark-"));
  // Registers the cleanup with the running test, so this function can only be called inside one.
  // The folder is then removed even if an expectation fails.
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const mapFolder = join(folder, "maps", "world");
  mkdirSync(mapFolder, { recursive: true });
  // Writes one byte per tile. The sides halve with each scale, 160, 80 and 40, which gives files
  // of 25600, 6400 and 1600 bytes.
  const writeLand = (file: string, width: number) => {
    writeFileSync(join(mapFolder, file), new Uint8Array(width * width).fill(0x80));
    return { width, height: width, num_land_tiles: width * width };
  };
  const manifest = {
    name: "World",
    map: writeLand("map.bin", size),
    map4x: writeLand("map4x.bin", size / 2),
    map16x: writeLand("map16x.bin", size / 4),
    nations: [{ name: "Nation", coordinates: [40, 40] }],
  };
  writeFileSync(join(mapFolder, "manifest.json"), JSON.stringify(manifest));
  return folder;
}

test("a player wins alone by conquering land, but not by taking over the leading nation", async () => {
  const siteFolders = [writeMap()];
  const players = [{ clientID, username: "Alice" }];
  const difficulty = Difficulty.Impossible;
  const isWon = async (nations: "default" | "disabled", ...orders: Intent[]) => {
    const config = testGameConfig({ difficulty, nations });
    const spawn: Intent = { type: "spawn", tile: 46 * size + 46 };
    // Turn 0 holds only the spawn. The orders come again in turns 10, 20 and so on up to 2990,
    // which is 299 times, and the turns between are empty.
    const turns = Array.from({ length: 3000 }, (_, turnNumber) => {
      const intents = turnNumber === 0 ? [spawn] : turnNumber % 10 === 0 ? orders : [];
      return { turnNumber, intents: intents.map((intent) => ({ ...intent, clientID })) };
    });
    const record = buildGameRecord({ gameID, config, players, turns, start: 0, end: 1000 });
    const packed = await packRecord(record, [JSON.stringify(record.turns)], "DEV");
    return isWonAlone({ packed, siteFolders });
  };
  const attack = (troops: number | null): Intent => ({ type: "attack", targetID: null, troops });
  expect(await isWon("disabled", attack(null))).toBe(true);

  const config = testGameConfig({ difficulty, nations: "default" });
  const startInfo = { gameID, lobbyCreatedAt: 0, config, players };
  // Runs no turns: the match is only set up to learn the nation's id. The game id and the config
  // settings equal those in `isWon`, so that the id also fits the match played below.
  const { nations } = await replayMatch({ startInfo, turns: [], numTurns: 0, siteFolders });
  const [nationId] = nations.keys();
  // The player sends all troops away, soon loses all land, and can then take over the nation.
  expect(await isWon("default", attack(10_000), { type: "assume_nation", nationId })).toBe(false);
});
