/*
 * Checks what the message schemas of both directions accept and what parsing returns. Where the
 * verdict is enough, a test calls safeParse; where the result matters, it compares the parsed
 * value strictly, since parsing also strips fields. A winner report takes the longest path: its
 * bigint counters become text, pass the client schema as text, and are turned back into bigints by
 * a separate reader.
 */
import { expect, test } from "vitest";
import { bigintReplacer } from "../match/gameRecord";
import { PlayerStatsRecordSchema, readAllPlayersStats } from "../match/playerStats";
import { WinnerSchema } from "../match/winner";
import { ClientMessageSchema } from "./clientMessages";
import { ServerMessageSchema } from "./serverMessages";

/**
 * Valid as it stands, so a table row that spreads it and changes one field fails because of that
 * field. The checksum with 129 characters is one above the limit.
 */
const chunk = { type: "rejoin_chunk", seq: 0, last: true, checksum: "x", turns: [], nextTurn: 0 };
const checkpoint = { simulationVersion: 1, nextTurn: 0, sha256: "x" };

test.each([
  [chunk, true],
  [{ ...chunk, seq: -1 }, false],
  [{ ...chunk, seq: 0.5 }, false],
  [{ ...chunk, checksum: "" }, false],
  [{ ...chunk, checksum: "x".repeat(129) }, false],
  [{ ...chunk, turns: [{ turnNumber: 0, intents: [{ type: "spawn", tile: 0 }] }] }, false],
  [{ type: "heartbeat", ts: 1, checkpoint }, true],
  [{ type: "heartbeat", ts: 1, checkpoint: { ...checkpoint, simulationVersion: 0 } }, false],
  [{ type: "heartbeat", ts: 1, checkpoint: { ...checkpoint, sha256: "" } }, false],
  [{ type: "heartbeat", ts: 1.5 }, false],
  [{ type: "update_required", reason: "" }, false],
  [{ type: "noop_turn_range", startTurn: -1, endTurn: 0 }, false],
  [{ type: "lobby_identity", myClientID: "me" }, false],
  [{ type: "lobby_info", lobby: { gameID: "g", serverTime: 1 }, myClientID: "client01" }, true],
  [{ type: "farewell" }, false],
  [null, false],
])("server message %j is valid: %s", (message, valid) => {
  // safeParse reports a failure instead of throwing, so even null can stand in the table.
  expect(ServerMessageSchema.safeParse(message).success).toBe(valid);
});

test("unknown fields are dropped, but unknown capabilities are refused", () => {
  expect(ServerMessageSchema.parse({ type: "ping", extra: 1 })).toStrictEqual({ type: "ping" });
  const join = {
    type: "join",
    gameID: "game0001",
    username: "Zoë",
    turnstileToken: null,
    token: "7b0f5a3e-2f0c-4f5e-9d55-0a1b2c3d4e5f",
    capabilities: { chunkedRejoin: true },
    protocolVersion: "1",
    clientVersion: "unknown",
    platform: "web",
    flavor: "web",
    connectionAttemptId: "ca-1",
  };
  // The strict comparison also fails if parsing adds a default or a key whose value is undefined.
  expect(ClientMessageSchema.parse({ ...join, extra: 1 })).toStrictEqual(join);
  expect(ClientMessageSchema.safeParse({ ...join, capabilities: { flying: true } }).success).toBe(
    false,
  );
  // toMatchObject compares the length of arrays too, so this must be the sole error.
  expect(ClientMessageSchema.safeParse({ ...join, token: "secret" }).error?.issues).toMatchObject([
    { message: "Token must be a valid UUID or JWT" },
  ]);
});

test("the counters of a winner report can be sent as JSON", () => {
  const report = {
    type: "winner",
    winner: ["team", "Team 8", "client01"],
    allPlayersStats: {
      client01: { gold: [2n ** 70n, -5n], units: { city: [0n, 1n] }, playerType: "HUMAN" },
    },
    reportId: "game0001:x",
    outcomeDigest: "outcome-0",
  };
  // JSON.stringify throws on a bigint, so the replacer has to write each counter as decimal text.
  const received = JSON.parse(JSON.stringify(report, bigintReplacer));
  expect(received.allPlayersStats.client01.gold).toEqual(["1180591620717411303424", "-5"]);
  // The client schema leaves the counters as text; readAllPlayersStats makes the bigints.
  expect(ClientMessageSchema.parse(received)).toStrictEqual(received);
  expect(readAllPlayersStats(received.allPlayersStats)).toEqual(report.allPlayersStats);

  // Each of these replaces the winner in a report that has just parsed, so the refusal comes from
  // this field.
  const winners = [["player"], ["team", "<b>"], ["nation", "Zürich", "me"], ["nobody", "x"]];
  for (const winner of winners) {
    expect(ClientMessageSchema.safeParse({ ...received, winner }).success).toBe(false);
  }
});

test("lists that are too long are refused before their entries are checked", () => {
  // Every zero is a wrong entry. A schema that looked at them would report thousands of errors
  // instead of one.
  const zeros = Array(4000).fill(0);
  // An error for each entry would delay the turns of all players.
  expect(WinnerSchema.safeParse(["team", "Red", ...zeros]).error?.issues).toHaveLength(1);
  expect(PlayerStatsRecordSchema.safeParse({ gold: zeros }).error?.issues).toHaveLength(1);
  const players = Object.fromEntries(zeros.map((_, i) => [`client${i}`, {}]));
  expect(readAllPlayersStats(players)).toBeUndefined();
});
