/*
 * Tests matches from the command line's arguments to a saved record. The first test plays a real
 * match, saves it and replays it from the file, comparing state hashes on the way. The others
 * check how options become settings, and that bad options and unreadable records are refused with
 * a clear message.
 */
import { mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, describe, expect, it } from "vitest";
import { GameMapType } from "../../src/protocol/maps";
import { GameMode } from "../../src/protocol/vocabulary";
import { InputError } from "../commandLine";
import { readOptions } from "./options";
import { readRecord, saveRecord } from "./records";
import { runMatch } from "./runMatch";

let folder: string;
beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), "quellmark-match-"));
});
afterAll(() => rm(folder, { recursive: true }));

it("plays a record again and finds the first tick that differs", async () => {
  const { match } = readOptions(["--map", "The Box", "--bots", "50", "--game-id", "testgame"]);
  // Narrows the union type, so that the settings can be spread below.
  if ("record" in match) throw new Error("expected a new match");
  const startInfo = { ...match, lobbyCreatedAt: 0, players: [] };
  // 401 ticks run from 0 to 400, so that the record includes the hash of tick 400.
  const played = await runMatch({ startInfo }, 401, () => {});
  const file = join(folder, "record.json");
  await saveRecord(file, played);

  // Without a limit of its own, the replay ends with the recorded turns.
  const again = await runMatch(await readRecord(file), Number.POSITIVE_INFINITY, () => {});
  // Hashes are stored for ticks 0, 100, 200, 300 and 400, hence five comparisons.
  expect(again.log.turns).toHaveLength(401);
  expect(again.log).toMatchObject({ comparedHashes: 5, firstDifference: null });

  const record = JSON.parse(await readFile(file, "utf8"));
  // One bot fewer makes the replay diverge from the recorded hashes.
  record.info.config.bots = 49;
  await writeFile(file, JSON.stringify(record));
  const other = await runMatch(await readRecord(file), 201, () => {});
  // Ticks 0, 100 and 200 are compared. The hash of tick 0 still agrees, so 100 is the first to
  // differ.
  expect(other.log).toMatchObject({ comparedHashes: 3, firstDifference: 100 });
});

describe("options", () => {
  it("make a match like those of the lobby", () => {
    // The map is given by its directory, and the teams alone imply the team mode.
    const { match, ticks } = readOptions([
      "--map",
      "fourislands",
      "--teams",
      "Duos",
      "--ticks",
      "9",
    ]);
    expect(match).toMatchObject({
      config: { gameMap: GameMapType.FourIslands, gameMode: GameMode.Team, playerTeams: "Duos" },
    });
    expect(ticks).toBe(9);
  });

  it.each([
    ["--colour red", "Unknown option '--colour'"],
    ["--map Nowhere", 'There is no map "Nowhere"'],
    ["--bots many", "--bots: Invalid input: expected number, received string"],
    ["--teams 1", "--teams: expected at least 2"],
    ["--teams Some", "--teams: expected a number or one of Duos, Trios, Quads, Humans Vs Nations"],
    ["--nations all", "--nations: expected a number, default or disabled"],
    ["--record x.json --bots 3", "--bots: a record contains its own settings"],
  ])("are refused with the reason: %s", (args, message) => {
    // Only the message of the expected error matters here. The arguments are split at spaces, so
    // no value in the table can contain one.
    expect(() => readOptions(args.split(" "))).toThrow(new InputError(message));
  });
});

// A text of null leaves the file absent. The last pattern spans the whole message and admits no
// line break.
it.each([
  ["no file", null, /no such file/],
  ["no JSON", "{", /holds no JSON/],
  ["no record", '{"info":{}}', /^[^\n]*no game record: info\.gameID: [^\n]*$/],
])("explains in one line why it cannot read a record that is %s", async (name, text, message) => {
  const file = join(folder, `${name}.json`);
  if (text !== null) await writeFile(file, text);
  await expect(readRecord(file)).rejects.toThrow(message);
});
