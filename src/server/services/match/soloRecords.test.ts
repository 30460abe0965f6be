import { expect, test } from "vitest";
import { generateID } from "../../../protocol/generateID";
import { buildGameRecord } from "../../../protocol/match/gameRecord";
import { GameType } from "../../../protocol/vocabulary";
import { testGameConfig } from "../../../simulation/testing/testConfig";
import { openTestServer } from "../../testing/openTestServer";

test("the archive takes the record of one player, long or short, in one piece", async () => {
  const { origin } = await openTestServer();
  const player = { clientID: generateID(), username: "Fox" };
  const record = (players = [player]) =>
    buildGameRecord({
      gameID: generateID(),
      config: testGameConfig({ gameType: GameType.Singleplayer }),
      players,
      start: 0,
      end: 1000,
      turns: Array.from({ length: 3000 }, (_, turnNumber) => ({
        turnNumber,
        intents: [],
        hash: 0,
      })),
    });
  const long = record();
  const cases: [body: object, status: number][] = [
    [long, 200],
    [{ ...record(), turns: [] }, 200],
    [{ ...record(), version: "v".repeat(81) }, 400],
    [record([]), 400],
    [record([player, player]), 400],
  ];
  for (const [body, status] of cases) {
    const url = `${origin}/w0/api/archive_singleplayer_game`;
    expect((await fetch(url, { method: "POST", body: JSON.stringify(body) })).status).toBe(status);
  }
  for (const encoding of ["gzip", "identity"]) {
    const headers = { "accept-encoding": encoding };
    const kept = await fetch(`${origin}/game/${long.info.gameID}`, { headers });
    expect((await kept.json()).turns).toEqual(long.turns);
  }
});
