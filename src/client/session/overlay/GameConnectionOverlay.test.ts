/*
 * Tests which phase the overlay reports after sequences of notifications. Each test gets a new
 * overlay and a bare `EventTarget` as window. The listener collects the published phases in
 * `phases`, while `getPhase` shows the current one.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { setActiveGameSession } from "./activeGameSession";
import { type ConnectionPhase, GameConnectionOverlay } from "./GameConnectionOverlay";

let overlay: GameConnectionOverlay;
let phases: ConnectionPhase[];

beforeEach(() => {
  // The overlay starts a watchdog of 30 seconds with each problem. With fake timers it can't fire
  // after the test.
  vi.useFakeTimers();
  vi.stubGlobal("window", new EventTarget());
  phases = [];
  window.addEventListener("game-connection-state", ({ detail }) => phases.push(detail.phase));
  overlay = new GameConnectionOverlay();
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test("a lost connection is shown during a match until turns arrive again", () => {
  overlay.notifyGameStarted();
  overlay.notifyReconnecting();
  // Publishes nothing: a turn doesn't hide the overlay while the phase is still "reconnecting".
  overlay.notifyLiveTurnProcessed(false);
  overlay.notifyWsOpen({ inActiveGame: true });
  overlay.notifyCatchUpStarted();
  overlay.notifyLiveTurnProcessed(false);
  expect(phases).toEqual(["hidden", "reconnecting", "syncing", "syncing"]);
  // The catch-up is over, but `true` says that the simulation is still behind, so the phase stays.
  overlay.notifyCatchUpFinished(true);
  expect(overlay.getPhase()).toBe("syncing");
  overlay.notifyLiveTurnProcessed(false);
  expect(overlay.getPhase()).toBe("hidden");
});

test("the overlay appears after ten late ticks in a row, and disappears after one in time", () => {
  overlay.notifyGameStarted();
  const tick = (count: number) => {
    for (let i = 0; i < count; i++) overlay.notifyGameTick(true);
    return overlay.getPhase();
  };
  // The threshold is 10. The tick in time resets the count, so the next nine stay hidden as well,
  // and one more makes ten.
  expect(tick(9)).toBe("hidden");
  overlay.notifyGameTick(false);
  expect(tick(9)).toBe("hidden");
  expect(tick(1)).toBe("syncing");
  overlay.notifyGameTick(false);
  expect(overlay.getPhase()).toBe("hidden");
});

test("silence of the server is shown until a message arrives, but hides no other phase", () => {
  overlay.notifyGameStarted();
  overlay.notifyServerSilence(true);
  // This and the live turn set the stored phase to "hidden". The silence is stored separately, so
  // "reconnecting" is still reported.
  overlay.notifyHealthyForeground();
  overlay.notifyLiveTurnProcessed(false);
  expect(overlay.getPhase()).toBe("reconnecting");
  overlay.notifyCatchUpStarted();
  expect(overlay.getPhase()).toBe("syncing");
  overlay.notifyCatchUpFinished(false);
  overlay.notifyServerSilence(false);
  expect(phases.at(-1)).toBe("hidden");
});

test("a fatal error is shown until the match ends", () => {
  overlay.notifyGameStarted();
  overlay.notifyConnectionFatal();
  overlay.notifyReconnecting();
  overlay.notifyResyncing();
  overlay.notifyAppForeground();
  overlay.notifyHealthyForeground();
  overlay.notifyLiveTurnProcessed(false);
  expect(overlay.getPhase()).toBe("fatal");
  overlay.notifyGameStopped();
  expect(overlay.getPhase()).toBe("hidden");
});

test("outside a match, only problems with the connection are shown", () => {
  overlay.notifyCatchUpStarted();
  overlay.notifyAppBackground();
  expect(phases).toEqual([]);
  overlay.notifyReconnecting();
  expect(overlay.shouldShowOverlay()).toBe(true);
  // The stored phase becomes "syncing", which is not shown without a match.
  overlay.notifyWsOpen({ inActiveGame: true });
  expect(overlay.shouldShowOverlay()).toBe(false);
  overlay.notifyReconnecting();
  overlay.notifyWsOpen({ inActiveGame: false });
  expect(overlay.shouldShowOverlay()).toBe(false);
  overlay.notifyReconnecting();
  overlay.notifyWsOpen({ inActiveGame: true });
  const session = { isMultiplayer: () => true, onAppBackground() {}, onAppForeground() {} };
  // An active session counts as a match, so the stored "syncing" becomes visible without another
  // notification.
  setActiveGameSession(session);
  expect(overlay.getPhase()).toBe("syncing");
  // The session is module state and would otherwise remain set for later tests.
  setActiveGameSession(null);
});
