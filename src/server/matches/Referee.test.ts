/*
 * Plays matches for two paying players on a test server while replays are mocked, so that a test
 * decides what a replay finds, when it ends and how it fails. The clients send claims of victory
 * or hashes, and the effects show in the acknowledged states, the coin balances and the arguments
 * of the replay calls. Spies sit on prototypes because the server creates its own instances. A
 * mocked result has to be in place before the message that triggers its replay.
 */
import { afterEach, expect, test, vi } from "vitest";
import { GameType } from "../../protocol/vocabulary";
import { testConfig, testGameConfig } from "../../simulation/testing/testConfig";
import { Pot } from "../coins/Pot";
import { Replays } from "../replay/Replays";
import type { ReplayResult } from "../replay/replayMatch";
import { openTestServer } from "../testing/openTestServer";
import { quickTimes } from "../testing/quickTimes";
import { TestClient } from "../testing/TestClient";
import { spawnTurns } from "./SpawnCheck";
import { TurnLog } from "./turns/TurnLog";

// The spies also replace global clocks, which would otherwise stay shifted in the next test.
afterEach(() => void vi.restoreAllMocks());

/**
 * Has no outcome, so a claim checked against it is rejected. Tests spread it and override single
 * fields.
 */
const emptyResult: ReplayResult = {
  hashes: new Map(),
  unplaced: [],
  teams: {},
  nations: new Map(),
  tookOver: [],
};

/**
 * The entry fee of 10 leaves each player 90 of 100 coins, the balance that later checks start
 * from.
 */
async function openPaidMatch(turn = quickTimes.turn) {
  const matchTimes = { ...quickTimes, turn };
  const { origin, backend } = await openTestServer({}, { matchTimes });
  const config = { ...testGameConfig(), entryFee: 10, maxPlayers: 2 };
  await backend.matches.create("PaidGame", { publicGameType: "public_10", config });
  const players = ["Red Fox", "Grey Owl"].map((name) => new TestClient(origin, name));
  for (const player of players) {
    await player.signIn();
    await player.join("PaidGame");
  }
  return Promise.all(
    players.map(async (client) => {
      const { myClientID: id = "" } = await client.receive("start");
      // Each player names themselves as the winner, so the claims of the two contradict each
      // other.
      const outcome: ReplayResult["outcome"] = { winner: ["player", id], allPlayersStats: {} };
      const claim = () =>
        client.send({ type: "winner", ...outcome, reportId: id, outcomeDigest: "digest" });
      const receiveState = (state: string) =>
        client.receive("winner_ack", (ack) => ack.state === state);
      return { client, id, outcome, claim, receiveState };
    }),
  );
}

test("a winner report that arrives during the replay of a false report is checked next", async () => {
  const [fox, owl] = await openPaidMatch();
  const replay = vi.spyOn(Replays.prototype, "play");
  let finishReplay: (result: ReplayResult) => void = () => {};
  // Keeps the first replay pending until the test calls `finishReplay`.
  replay.mockImplementationOnce(() => new Promise((resolve) => (finishReplay = resolve)));
  fox.claim();
  await vi.waitUntil(() => replay.mock.calls.length > 0);
  owl.claim();
  // Proves that the second claim has arrived while the first replay still runs.
  await owl.receiveState("received");
  replay.mockResolvedValue({ ...emptyResult, outcome: owl.outcome });
  finishReplay(emptyResult);
  await fox.receiveState("rejected");
  await owl.receiveState("confirmed");
  expect(replay).toHaveBeenCalledTimes(2);
  // Each replay belongs to the one player who has asked for it.
  const owners = replay.mock.calls.map(([, , , owners]) => owners);
  // Both clients share one address, so a replay made for both would list it twice in one call.
  expect(owners).toEqual([["127.0.0.1"], ["127.0.0.1"]]);
  expect(await fox.client.balance()).toBe(90);
});

test("a victory is checked although the machine's clock was set back after a false report", async () => {
  const [fox, owl] = await openPaidMatch();
  const replay = vi.spyOn(Replays.prototype, "play").mockResolvedValueOnce(emptyResult);
  fox.claim();
  await fox.receiveState("rejected");
  const { now } = Date;
  // Uses the `now` taken before the spy, since calling `Date.now` here would recurse. The clock
  // goes back by one hour.
  vi.spyOn(Date, "now").mockImplementation(() => now() - 3_600_000);
  replay.mockResolvedValue({ ...emptyResult, outcome: owl.outcome });
  owl.claim();
  await owl.receiveState("confirmed");
});

test("a match is not void because the database fails during its replays", async () => {
  const [fox] = await openPaidMatch();
  // Fails only after a first page, as when the connection breaks in the middle of reading.
  const readTurns = vi.spyOn(TurnLog.prototype, "pages").mockImplementation(async function* () {
    yield [];
    throw new Error("database unreachable");
  });
  const replay = vi.spyOn(Replays.prototype, "play").mockImplementation(async (_match, pages) => {
    // The mock has to read the pages itself, or the error of the database would never reach the
    // replay.
    for await (const _page of pages);
    return { ...emptyResult, outcome: fox.outcome };
  });
  fox.claim();
  await vi.waitUntil(() => replay.mock.calls.length === 3);
  readTurns.mockRestore();
  const now = performance.now.bind(performance);
  // Moves the clock 61 seconds ahead, so that a pause of a minute counts as over without real
  // waiting.
  vi.spyOn(performance, "now").mockImplementation(() => now() + 61_000);
  await fox.receiveState("confirmed");
});

test("a player who could not spawn gets the fee back, also after a failure of the database", async () => {
  // With 10 ms per turn, 300 turns pass in about 3 seconds, well within the wait below.
  const [fox, owl] = await openPaidMatch(10);
  const result = { ...emptyResult, unplaced: [fox.id] };
  const replay = vi.spyOn(Replays.prototype, "play").mockResolvedValue(result);
  // Only the first refund fails; later calls reach the real method and move coins.
  const giveBack = vi
    .spyOn(Pot.prototype, "giveBack")
    .mockRejectedValueOnce(new Error("database unreachable"));
  await vi.waitUntil(() => giveBack.mock.calls.length > 0, 20_000);
  expect(await fox.client.balance()).toBe(90);
  // Still lists the first player as unplaced, so the replay for the claim can repeat the refund:
  // 90 + 10 = 100.
  replay.mockResolvedValue({ ...result, outcome: owl.outcome });
  owl.claim();
  await owl.receiveState("confirmed");
  expect(await fox.client.balance()).toBe(100);
});

test("the check of the spawn phase comes after its end", () => {
  const config = testConfig({ gameType: GameType.Public });
  expect(spawnTurns).toBeGreaterThan(config.numSpawnPhaseTurns());
});

test("players who all keep sending false hashes do not delay the replays of other matches", async () => {
  const players = await openPaidMatch(10);
  // The turns 0, 10 and 20 must have been played before clients send hashes for them.
  await players[0].client.receive("turn", ({ turn }) => turn.turnNumber > 20);
  // The players send their indexes 0 and 1 as hashes, so both differ from 99 and from each other.
  const hashes = new Map([0, 10, 20].map((turn) => [turn, 99]));
  const replay = vi.spyOn(Replays.prototype, "play").mockResolvedValue({ ...emptyResult, hashes });
  // The replay in the queue "verdicts" only finds out who has spawned.
  const queues = () =>
    replay.mock.calls.map(([, , queue]) => queue).filter((queue) => queue !== "verdicts");
  const now = performance.now.bind(performance);
  for (const [minute, turnNumber] of [...hashes.keys()].entries()) {
    // The rounds run at 0, 61 and 122 seconds. Each replaces the previous shift, since `now` is
    // bound to the real clock.
    vi.spyOn(performance, "now").mockImplementation(() => now() + minute * 61_000);
    for (const [hash, { client }] of players.entries()) {
      client.send({ type: "hash", turnNumber, hash });
    }
    await vi.waitUntil(() => queues().length > minute, 10_000);
  }
  // After two replays for false hashes, the third has to wait behind those of other matches.
  expect(queues()).toEqual(["hashes", "hashes", "lowPriority"]);
});
