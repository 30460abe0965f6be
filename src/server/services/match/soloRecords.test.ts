import { once } from "node:events";
import { type IncomingMessage, request } from "node:http";
import { expect, onTestFinished, test } from "vitest";
import { generateID } from "../../../protocol/generateID";
import { buildGameRecord } from "../../../protocol/match/gameRecord";
import { GameType } from "../../../protocol/vocabulary";
import { testGameConfig } from "../../../simulation/testing/testConfig";
import { openTestServer } from "../../testing/openTestServer";

const path = "/w0/api/archive_singleplayer_game";

test("nobody fills the memory with long records, and short ones still come in", async () => {
  const { port, origin } = await openTestServer();
  /** Gives the answer to a record of which nothing is sent but its length. */
  const announce = async (bytes: number): Promise<number | undefined> => {
    const headers = { "content-length": bytes };
    const upload = request({ port, path, method: "POST", headers });
    onTestFinished(() => void upload.destroy());
    upload.flushHeaders();
    const [reply] = (await once(upload, "response")) as [IncomingMessage];
    return reply.statusCode;
  };
  const tooLong = 9_000_000;
  for (let i = 0; i < 10; i++) expect(await announce(tooLong)).toBe(413);
  expect(await announce(tooLong)).toBe(429);
  expect(await Promise.race(Array.from({ length: 5 }, () => announce(100_000)))).toBe(503);

  const record = buildGameRecord({
    gameID: generateID(),
    config: testGameConfig({ gameType: GameType.Singleplayer }),
    players: [],
    start: 0,
    end: 1000,
    turns: [],
  });
  for (const [version, status] of [
    ["v".repeat(81), 400],
    [record.version, 200],
  ]) {
    const body = JSON.stringify({ ...record, version });
    expect((await fetch(origin + path, { method: "POST", body })).status).toBe(status);
  }
});
