/*
 * Sends requests for a game of worker 1 to a server that runs only worker 0, and checks both the
 * refusals and what is logged about them.
 */
import { expect, test } from "vitest";
import { generateID } from "../../protocol/generateID";
import { serverConfigForEnv } from "../../protocol/site/serverConfig";
import { openTestServer } from "../testing/openTestServer";
import { TestClient } from "../testing/TestClient";

test("players whom the proxy sends to the wrong process are logged once, outdated pages never", async () => {
  const lines: string[] = [];
  const writeLog = (line: string) => void lines.push(line);
  const { origin, backend } = await openTestServer({}, { workers: [0] }, { writeLog });
  const warnings = () => lines.filter((line) => line.includes("wrong process"));
  const config = serverConfigForEnv("dev");
  let gameID = generateID();
  // Draws ids until one belongs to worker 1, which this server does not run.
  while (config.workerIndex(gameID) !== 1) gameID = generateID();

  const player = new TestClient(origin, "Red Fox");
  await player.signIn();
  // This page was opened when there was only one worker.
  expect(backend.matches.isElsewhere(gameID, "/w0")).toBe(true);
  // The outdated path `/w0` is recognised as elsewhere but leaves no warning.
  expect(warnings()).toEqual([]);
  expect(await player.post("create_game", gameID)).toBe(421);
  for (let i = 0; i < 2; i++) {
    await player.join(gameID);
    expect(await player.receiveClose()).toEqual({ code: 1002, reason: "wrong_worker" });
  }
  // One refused post and two refused joins add up to a single line.
  expect(warnings()).toEqual([expect.stringContaining("address=/w1 workers=0")]);
});
