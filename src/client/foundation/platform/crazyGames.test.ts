/*
 * Runs the adapter against a fake portal, with fake timers in place of real waiting. Readiness and
 * the state of a match belong to an adapter, so each test creates its own.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { localStore } from "../storage";
import { CrazyGamesAdapter } from "./crazyGames";

const game = {
  isInstantMultiplayer: true,
  gameplayStart: vi.fn(),
  gameplayStop: vi.fn(),
  showInviteButton: () => "https://portal.example/invite",
  getInviteParam: () => "fR7kQ2zA",
  // Lets a test check that an error of the SDK becomes null.
  inviteLink: () => {
    throw new Error("The portal is down");
  },
};

beforeEach(() => {
  vi.useFakeTimers();
  // `self` and `top` are different objects, which is how `isInIframe` recognises a frame.
  vi.stubGlobal("window", {
    self: {},
    top: { location: { hostname: "www.crazygames.com" } },
    CrazyGames: { SDK: { init: async () => {}, game } },
  });
});

afterEach(() => {
  // `showInviteButton` leaves this mark in the store, where it would hide the invite from later
  // tests.
  localStore.remove("fR7kQ2zA");
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it("ignores an invite that was created on the same device", async () => {
  const portal = new CrazyGamesAdapter();
  await portal.maybeInit();
  expect([await portal.getInviteGameId(), await portal.isInstantMultiplayer()]).toEqual([
    "fR7kQ2zA",
    false,
  ]);
  portal.showInviteButton("fR7kQ2zA");
  expect([await portal.getInviteGameId(), await portal.isInstantMultiplayer()]).toEqual([
    null,
    true,
  ]);
});

it("reports one start and one end of a match, and survives errors of the portal", async () => {
  const portal = new CrazyGamesAdapter();
  // Comes before initialization, so it is dropped and the first stop has nothing to end. Of the
  // remaining calls, only the first start and the first stop reach the portal.
  await portal.gameplayStart();
  await portal.maybeInit();
  await portal.gameplayStop();
  await portal.gameplayStart();
  await portal.gameplayStart();
  await portal.gameplayStop();
  await portal.gameplayStop();
  expect([game.gameplayStart.mock.calls.length, game.gameplayStop.mock.calls.length]).toEqual([
    1, 1,
  ]);
  expect(portal.createInviteLink("fR7kQ2zA")).toBeNull();
});

it("returns no username if the portal's script never loads", async () => {
  vi.stubGlobal("window", { ...window, CrazyGames: undefined });
  const portal = new CrazyGamesAdapter();
  const started = portal.maybeInit();
  const name = portal.getUsername();
  // Covers both limits: the name is given up after 3,000 ms, the script after 100 polls of 100 ms.
  await vi.advanceTimersByTimeAsync(10_000);
  await started;
  expect([await name, portal.isReady()]).toEqual([null, false]);
});
