/*
 * Tests the duel event connection against a fake socket, fake services and a fake page, with a
 * clock that moves only when a test advances it. A test calls `load` to set up a player and import
 * the module, connects, and then plays the server through `FakeSocket.latest`. The results are
 * read from the opened sockets, the requests, and the page events and messages that `beforeEach`
 * records.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { FakeServices, mintToken } from "../../api/testing/FakeServices";
import { FakeSocket } from "../../api/testing/FakeSocket";
import { openFakePage } from "../../api/testing/fakePage";

const challengeId = "3f0c2c5e-0b6e-4d0e-9a43-0d6f5a1c7b11";
const commitmentPath = "/duels/challenges/active-commitment";

/** The real check takes real time, which fake timers can't wait for. */
vi.mock("../../api/session/checkSignature", () => ({ checkSignature: async () => "valid" }));

let services: FakeServices;
let page: EventTarget;
let events: unknown[];
let toasts: number;

/**
 * Imports happen inside the function, so that a call after `vi.resetModules` gets fresh modules.
 * The configuration and the token are in place before the tested module is loaded.
 */
async function load(level: "verified" | "guest" = "verified") {
  const { applyRuntimeAuthConfigAtBoot } = await import("../../api/config/loadServerConfig");
  applyRuntimeAuthConfigAtBoot();
  const { holdVerifiedToken, authState } = await import("../../api/session/authState");
  const token = await mintToken(7200, { level });
  if (level === "verified") holdVerifiedToken(token);
  else authState.guestToken = token;
  return import("./duelEvents");
}

/**
 * Moves the clock by nothing, but lets pending promises and timers that are already due run.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);

beforeEach(() => {
  vi.useFakeTimers({ now: 1_000_000 });
  // A fixed random number makes delays that use it repeatable.
  vi.spyOn(Math, "random").mockReturnValue(0);
  vi.spyOn(console, "warn").mockReturnValue();
  ({ page } = openFakePage({ parityCapabilities: { challengeDuels: true } }));
  vi.stubGlobal("WebSocket", FakeSocket);
  // This list belongs to the class and would otherwise carry sockets over from the previous test.
  FakeSocket.opened = [];
  services = new FakeServices().on(commitmentPath, { active: false });
  events = [];
  toasts = 0;
  window.addEventListener("show-message", () => toasts++);
  // Each event is stored with its short name, so one comparison checks kind, content and order.
  for (const name of ["prompt", "dismiss", "launch", "aborted"]) {
    page.addEventListener(`duel-challenge-${name}`, (event) =>
      events.push([name, (event as CustomEvent).detail]),
    );
  }
  // Vitest runs a function returned from `beforeEach` as the cleanup after the test.
  return () => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
    vi.restoreAllMocks();
  };
});

test("rests after seven short connections, shows one message, and reconnects with the network", async () => {
  const duels = await load();
  await duels.connectDuelEvents();
  const delays = [];
  // Each round opens and closes the newest socket, then counts the time in steps of half a second
  // until another one exists. Six rounds give six delays and leave seven sockets.
  for (let count = 1; count < 7; count++) {
    FakeSocket.latest.open();
    FakeSocket.latest.close();
    const start = Date.now();
    while (FakeSocket.opened.length === count) await vi.advanceTimersByTimeAsync(500);
    delays.push((Date.now() - start) / 1000);
  }
  expect(delays).toEqual([1, 2, 5, 10, 20, 30]);
  // The seventh failure brings the message and a longer rest: still no new socket after 50
  // seconds, but an eighth after 60.
  FakeSocket.latest.close();
  await vi.advanceTimersByTimeAsync(50_000);
  expect([FakeSocket.opened.length, toasts]).toEqual([7, 1]);
  // The service may have been away for long.
  await vi.advanceTimersByTimeAsync(10_000);
  FakeSocket.latest.close();
  expect([FakeSocket.opened.length, toasts]).toEqual([8, 1]);

  // The network event opens the ninth socket without waiting for the rest to end. After that one
  // closes, the tenth follows within a second, so the long rest no longer applies.
  page.dispatchEvent(new Event("network-recovered"));
  await settle();
  FakeSocket.latest.open();
  await vi.advanceTimersByTimeAsync(20_000);
  FakeSocket.latest.close();
  await vi.advanceTimersByTimeAsync(1000);
  expect([FakeSocket.opened.length, toasts]).toEqual([10, 1]);
});

test("sends whether the player is in a match, even if that was set before the connection", async () => {
  const duels = await load();
  duels.setDuelEventsInGame(true);
  await duels.connectDuelEvents();
  expect(FakeSocket.latest.url).toMatch(/^wss:\/\/game\.test\/duels\/events\?token=ey/);
  FakeSocket.latest.open();
  duels.setDuelEventsInGame(false);
  await vi.advanceTimersByTimeAsync(15_000);
  // The first heartbeat carries the value set before the connection, the other two the value set
  // after it.
  const heartbeats = [true, false, false].map((inGame) => ({ type: "heartbeat", inGame }));
  expect(FakeSocket.latest.sent).toEqual(heartbeats);
});

test("connects neither for a guest nor after the player has signed out", async () => {
  await (await load("guest")).connectDuelEvents();
  // Drops the modules that hold the guest token, so the second half starts with a signed-in player
  // only.
  vi.resetModules();
  const duels = await load();
  // Deliberately not awaited: the player has to sign out while the connection is still being
  // prepared.
  const connected = duels.connectDuelEvents();
  duels.disconnectDuelEvents();
  await connected;
  expect(FakeSocket.opened).toEqual([]);
});

test("dispatches the messages that it knows", async () => {
  const duels = await load();
  const { snoozeDuelPrompt } = await import("../joining/duelPrompts");
  await duels.connectDuelEvents();
  // The unknown field `more` must reach the page too, because the whole message is expected as the
  // event detail.
  const prompt = { type: "duel-ready-prompt", challengeId, opponentDisplayName: "Bob", more: 1 };
  const assignment = { type: "match-assignment", challengeId, gameId: "AbCd1234" };
  for (const message of [
    "no JSON",
    { type: "news" },
    prompt,
    { ...assignment, deploymentSlot: "red" },
    { ...assignment, gameId: undefined },
    { type: "duel-forfeited", challengeId },
    { type: "duel-join-aborted", challengeId, gameId: "AbCd1234" },
  ]) {
    FakeSocket.latest.say(message);
  }
  // Seven messages give four events. Invalid JSON, an unknown type and an assignment without a
  // match id give none. `toEqual` treats an undefined property as absent, so the slot "red" must
  // not come through as a value.
  const launch = { challengeId, gameId: "AbCd1234" };
  const all = [
    ["prompt", prompt],
    ["launch", launch],
    ["dismiss", { challengeId }],
    ["aborted", launch],
  ];
  expect(events).toEqual(all);
  // The player may be in another match by now.
  expect(toasts).toBe(1);

  // A snoozed duel drops the same prompt at first, and lets it through again 300 seconds later.
  snoozeDuelPrompt(challengeId);
  FakeSocket.latest.say(prompt);
  expect(events).toEqual(all);
  await vi.advanceTimersByTimeAsync(300_000);
  FakeSocket.latest.say(prompt);
  expect(events).toEqual([...all, ["prompt", prompt]]);
});

test("checks for a waiting duel until there is none, and again after every match", async () => {
  const duels = await load();
  // The first check finds a duel, later ones find none.
  services.on(commitmentPath, { active: true, challengeId }, { active: false });
  const checks = () => services.requestsTo(commitmentPath).length;
  // Stands for an element on the page that shows this challenge; the dismissal below carries the
  // same id.
  Object.assign(page, { querySelector: () => ({ challengeId }) });
  await duels.connectDuelEvents();
  FakeSocket.latest.open();
  await vi.advanceTimersByTimeAsync(29_000);
  expect(events).toEqual([]);
  await vi.advanceTimersByTimeAsync(71_000);
  // Exactly two checks in 100 seconds: the second finds no duel, dismisses the prompt and ends the
  // repetition.
  expect(checks()).toBe(2);
  expect(events).toEqual([["dismiss", { challengeId }]]);
  page.dispatchEvent(new Event("leave-lobby"));
  await settle();
  expect(checks()).toBe(3);
});

test("leads the player back to a duel, unless the player has left its match", async () => {
  const duels = await load();
  const gameId = "AbCd1234";
  services.on(commitmentPath, { active: true, status: "in_game", challengeId, gameId });
  const showPage = vi.fn();
  Object.assign(window, { showPage });
  const body = { classList: { contains: () => false } };
  Object.assign(page, { body });
  const { unpinGameSession } = await import("../../api/routing/gameSessionPins");
  // Marks the match as left before the first check, so the check must not lead the player back to
  // it.
  unpinGameSession(gameId);
  await duels.connectDuelEvents();
  FakeSocket.latest.open();
  await settle();
  expect(showPage).not.toHaveBeenCalled();

  // Leaving another match lifts that exception, and the check within the next 30 seconds opens the
  // account page.
  unpinGameSession("another");
  await vi.advanceTimersByTimeAsync(30_000);
  expect(showPage).toHaveBeenCalledWith("page-account");
});
