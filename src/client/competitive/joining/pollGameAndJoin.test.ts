/*
 * Runs the join poll against fake services with a fake clock, and judges it by the requests it
 * sends and the events it dispatches on the page. `load` imports the modules after the page has
 * been faked, and stores a token before a poll starts. Each test then advances the clock step by
 * step, which lets the pending requests and waits of the poll finish.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { FakeServices, mintToken } from "../../api/testing/FakeServices";
import { openFakePage } from "../../api/testing/fakePage";

// The real check takes real time, which fake timers can't wait for.
vi.mock("../../api/session/checkSignature", () => ({ checkSignature: async () => "valid" }));

const challengeId = "3f0c2c5e-0b6e-4d0e-9a43-0d6f5a1c7b11";
const participant = { publicId: "p", displayName: "Bob" };
const challenge = {
  id: challengeId,
  challengerPersistentId: challengeId,
  challengeePersistentId: challengeId,
  status: "starting",
  stakeCoins: 50,
  challengerNotNowCount: 0,
  challengeeNotNowCount: 0,
  expiresAt: "",
  createdAt: "",
  updatedAt: "",
  challenger: participant,
  challengee: participant,
  promptReady: false,
};

let services: FakeServices;
let page: EventTarget;
let events: unknown[];

async function load() {
  const { applyRuntimeAuthConfigAtBoot } = await import("../../api/config/loadServerConfig");
  applyRuntimeAuthConfigAtBoot();
  const { authState } = await import("../../api/session/authState");
  authState.verifiedToken = await mintToken(7200);
  const { pollGameAndJoin } = await import("./pollGameAndJoin");
  const { cancelGameJoinPoll } = await import("./duelJoins");
  return { pollGameAndJoin, cancelGameJoinPoll };
}

const checks = () =>
  services.requests.flatMap(({ url }) => {
    // A URL with "/__slot/green/w0/api/game/gameAAAA/exists" becomes "green gameAAAA". Other
    // requests don't match, so their `slot` is undefined and they are left out.
    const [, slot, gameId] = /__slot\/(\w+)\/.*game\/(\w+)\/exists/.exec(url) ?? [];
    return slot ? [`${slot} ${gameId}`] : [];
  });

beforeEach(() => {
  vi.useFakeTimers({ now: 1_000_000 });
  for (const method of ["log", "warn"] as const) vi.spyOn(console, method).mockReturnValue();
  page = openFakePage({ deploymentSlot: "blue", numWorkers: 1 }).page;
  services = new FakeServices();
  events = [];
  for (const name of ["join-lobby", "duel-join-timeout", "duel-join-aborted"]) {
    page.addEventListener(name, (event) => {
      // The events spell the id in two ways, so both are read, and the list holds whichever is
      // set.
      const { gameID, gameId, reason } = (event as CustomEvent).detail;
      events.push([name, gameID ?? gameId, reason]);
    });
  }
});

afterEach(() => vi.useRealTimers());

test("checks the expected slot first, and later all slots", async () => {
  const { pollGameAndJoin } = await load();
  const done = pollGameAndJoin("gameAAAA", "challenge-duel", { deploymentSlot: "blue" });
  // A second call for the same game must not start a second poll, even with other options.
  expect(pollGameAndJoin("gameAAAA", "challenge-duel")).toBe(done);
  await vi.advanceTimersByTimeAsync(7500);
  // One check at once and one after each of seven waits. These eight misses make the next attempt
  // ask the other slot too.
  expect(checks()).toEqual(Array(8).fill("blue gameAAAA"));
  services.on("/__slot/green/w0/api/game/gameAAAA/exists", { exists: true });
  await vi.advanceTimersByTimeAsync(1000);
  await done;
  expect(checks().slice(8)).toEqual(["blue gameAAAA", "green gameAAAA"]);
  expect(events).toEqual([["join-lobby", "gameAAAA", undefined]]);
});

test("ends after three minutes, or when it is cancelled", async () => {
  const { pollGameAndJoin, cancelGameJoinPoll } = await load();
  const first = pollGameAndJoin("gameAAAA", "challenge-duel");
  await vi.advanceTimersByTimeAsync(100_000);
  cancelGameJoinPoll("gameAAAA");
  const second = pollGameAndJoin("gameAAAA", "challenge-duel");
  // The cancelled poll is still in its wait here, but the game is already free for a new one.
  expect(second).not.toBe(first);
  await vi.advanceTimersByTimeAsync(1000);
  await first;
  // The end of the first poll must not remove the entry of the second, which has the same game id.
  expect(pollGameAndJoin("gameAAAA", "challenge-duel")).toBe(second);
  // The second poll is now 179 seconds old, just short of its limit. The next step takes it to 182
  // seconds.
  await vi.advanceTimersByTimeAsync(178_000);
  expect(events).toEqual([]);
  await vi.advanceTimersByTimeAsync(3000);
  await second;
  expect(events).toEqual([["duel-join-timeout", "gameAAAA", "timeout"]]);
});

test("follows the match to another game and back, until the duel is aborted", async () => {
  const { pollGameAndJoin } = await load();
  const sync = (gameId: string, status = "starting") => ({ ...challenge, gameId, status });
  // The first reply sends the poll of game A to game B, the second sends B's poll back to A, and
  // the third ends A's poll, which has continued.
  services.on(
    `/duels/challenges/${challengeId}/sync`,
    sync("gameBBBB"),
    sync("gameAAAA"),
    sync("gameAAAA", "aborted"),
  );
  void pollGameAndJoin("gameAAAA", "challenge-duel", { challengeId });
  await vi.advanceTimersByTimeAsync(10_000);
  expect(events).toEqual([["duel-join-aborted", "gameAAAA", "aborted"]]);
});
