/*
 * Runs one round of the cleanup on records and duels, some of them given a date long past.
 */
import { expect, test } from "vitest";
import { end } from "../duels/Duel";
import { openTestServer } from "../testing/openTestServer";
import { OldMatches } from "./OldMatches";

test("after some weeks only records that this build can replay are left, and open duels", async () => {
  const { archive, database, duels, log } = (await openTestServer()).backend;
  for (const build of ["another", "DEV"]) await archive.add(build, new Uint8Array(9), build);
  await database.updateTable("gameRecords").set({ createdAt: 5 }).execute();
  await archive.add("new", new Uint8Array(9), "another");
  for (const challenger of ["a", "b"]) await duels.create({ challenger, challengee: "c" });
  const [ended, open] = await duels.openOf("c");
  // Closes one of the two duels. Both then get the same old date, so only being open can save the
  // other.
  await duels.change(ended.id, end(["pending"], "declined", "declined"));
  await database.updateTable("duels").set({ updatedAt: 5 }).execute();

  const oldMatches = new OldMatches(database, "DEV", log);
  oldMatches.start();
  // The checks below rely on `stop` to wait for the round that `start` has begun.
  await oldMatches.stop();
  const records = await database.selectFrom("gameRecords").select("gameId").execute();
  // "DEV" is old but of this build; "new" is of another build but recent.
  expect(records.map(({ gameId }) => gameId).sort()).toEqual(["DEV", "new"]);
  expect(await duels.find(ended.id)).toBeUndefined();
  expect(await duels.find(open.id)).toBeDefined();
});
