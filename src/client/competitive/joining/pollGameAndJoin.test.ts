import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { FakeServices, mintToken } from "../../api/testing/FakeServices";
import { openFakePage } from "../../api/testing/fakePage";

// Cryptography takes real time, and the clock is a fake one.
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
let heard: unknown[];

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
    const [, slot, gameId] = /__slot\/(\w+)\/.*game\/(\w+)\/exists/.exec(url) ?? [];
    return slot ? [`${slot} ${gameId}`] : [];
  });

beforeEach(() => {
  vi.useFakeTimers({ now: 1_000_000 });
  for (const method of ["log", "warn"] as const) vi.spyOn(console, method).mockReturnValue();
  page = openFakePage({ deploymentSlot: "blue", numWorkers: 1 }).page;
  services = new FakeServices();
  heard = [];
  for (const name of ["join-lobby", "duel-join-timeout", "duel-join-aborted"]) {
    page.addEventListener(name, (event) => {
      const { gameID, gameId, reason } = (event as CustomEvent).detail;
      heard.push([name, gameID ?? gameId, reason]);
    });
  }
});

afterEach(() => vi.useRealTimers());

test("looks where the game should be, and later everywhere", async () => {
  const { pollGameAndJoin } = await load();
  const done = pollGameAndJoin("gameAAAA", "challenge-duel", { deploymentSlot: "blue" });
  expect(pollGameAndJoin("gameAAAA", "challenge-duel")).toBe(done);
  await vi.advanceTimersByTimeAsync(7500);
  expect(checks()).toEqual(Array(8).fill("blue gameAAAA"));
  services.on("/__slot/green/w0/api/game/gameAAAA/exists", { exists: true });
  await vi.advanceTimersByTimeAsync(1000);
  await done;
  expect(checks().slice(8)).toEqual(["blue gameAAAA", "green gameAAAA"]);
  expect(heard).toEqual([["join-lobby", "gameAAAA", undefined]]);
});

test("gives up after three minutes, or when the player does", async () => {
  const { pollGameAndJoin, cancelGameJoinPoll } = await load();
  const given = pollGameAndJoin("gameAAAA", "challenge-duel");
  await vi.advanceTimersByTimeAsync(100_000);
  cancelGameJoinPoll("gameAAAA");
  const second = pollGameAndJoin("gameAAAA", "challenge-duel");
  expect(second).not.toBe(given);
  await vi.advanceTimersByTimeAsync(1000);
  await given;
  expect(pollGameAndJoin("gameAAAA", "challenge-duel")).toBe(second);
  await vi.advanceTimersByTimeAsync(178_000);
  expect(heard).toEqual([]);
  await vi.advanceTimersByTimeAsync(3000);
  await second;
  expect(heard).toEqual([["duel-join-timeout", "gameAAAA", "timeout"]]);
});

test("follows a game to another one and back, until the duel is off", async () => {
  const { pollGameAndJoin } = await load();
  const sync = (gameId: string, status = "starting") => ({ ...challenge, gameId, status });
  services.on(
    `/duels/challenges/${challengeId}/sync`,
    sync("gameBBBB"),
    sync("gameAAAA"),
    sync("gameAAAA", "aborted"),
  );
  void pollGameAndJoin("gameAAAA", "challenge-duel", { challengeId });
  await vi.advanceTimersByTimeAsync(10_000);
  expect(heard).toEqual([["duel-join-aborted", "gameAAAA", "aborted"]]);
});
