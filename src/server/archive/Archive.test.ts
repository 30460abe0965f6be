import { randomBytes } from "node:crypto";
import { buffer } from "node:stream/consumers";
import { expect, test } from "vitest";
import { testGameConfig } from "../../simulation/testing/testConfig";
import { databases } from "../testing/databases";
import { openTestServer, restart } from "../testing/openTestServer";

test.each(databases)("a long record comes whole out of $database", async ({ surroundings }) => {
  const { archive } = (await openTestServer({}, {}, surroundings())).backend;
  const record = randomBytes(200_000);
  await archive.add("OldFoxes", record, "DEV");
  const read = await archive.read("OldFoxes");
  expect(read && (await buffer(read)).equals(record)).toBe(true);
  expect(await archive.read("NewFoxes")).toBeUndefined();
});

test("a match whose record was kept before a crash is over for the next process", async () => {
  const { backend, close, folder } = await openTestServer();
  await backend.matches.create("OldFoxes", { config: testGameConfig() });
  await backend.archive.add("OldFoxes", new Uint8Array(9), "DEV");
  await close();
  const { matches } = (await restart(folder)).backend;
  expect(matches.find("OldFoxes")).toBeUndefined();
  expect(await matches.whyMissing("OldFoxes")).toBe("game_ended");
});
