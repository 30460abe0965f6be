/*
 * Makes one deletion fail to check that `end` can be called again.
 */
import { expect, test, vi } from "vitest";
import { openTestServer } from "../../testing/openTestServer";
import { firstPrivateConfig } from "../lobby/privateConfig";
import { Journal } from "./Journal";

test("when the end of a match has failed, the next try deletes its turns", async () => {
  const { database } = (await openTestServer()).backend;
  const journal = new Journal(database);
  const gameID = "match001";
  const state = { gitCommit: "DEV", createdAt: 0, config: firstPrivateConfig, seats: [] };
  await journal.begin(gameID, state);
  await journal.write([{ gameID, turnNumber: 0, intents: "[{}]" }]);
  vi.spyOn(database, "deleteFrom").mockImplementationOnce(() => {
    throw new Error("The database does not answer.");
  });
  await expect(journal.end(gameID)).rejects.toThrow();
  // The failed call kept the turn limit of 20 that `write` had set. With a limit of 0, the loop in
  // `end` would delete nothing and the row would stay.
  await journal.end(gameID);
  expect(await database.selectFrom("matchTurns").selectAll().execute()).toEqual([]);
});
