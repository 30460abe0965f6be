/*
 * Runs the watchdog on a fake clock and checks the second at which it asks for turns, reconnects
 * or reports silence. The tests change the shared `socket` and `match` objects, which the stub
 * callbacks read at each check. Those callbacks record into `calls` and `silences`, so all four
 * are reset before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { ConnectionWatchdog } from "./ConnectionWatchdog";

const socket = { isOpen: true, lastInboundAt: 0 };
const match = { isPaused: false, isCatchingUp: false };
const calls: string[] = [];
const silences: number[] = [];
const note = (call: string) => calls.push(`${call} ${(Date.now() - start) / 1000}`);
const start = 1_000_000;
let watchdog: ConnectionWatchdog;

beforeEach(() => {
  vi.useFakeTimers({ now: start });
  // Removes the random jitter, so that reconnects fall on exact seconds.
  vi.spyOn(Math, "random").mockReturnValue(0);
  Object.assign(socket, { isOpen: true, lastInboundAt: 0 });
  Object.assign(match, { isPaused: false, isCatchingUp: false });
  calls.length = 0;
  silences.length = 0;
  watchdog = new ConnectionWatchdog(
    {
      isDesynced: () => false,
      isGameOver: () => false,
      isPaused: () => match.isPaused,
      isCatchingUp: () => match.isCatchingUp,
      requestResync: (force = false) => note(force ? "force" : "resync"),
      onSilence: () => silences.push((Date.now() - start) / 1000),
    },
    {
      isLocal: false,
      hasExhaustedReconnects: () => false,
      isSocketOpen: () => socket.isOpen,
      isSocketConnecting: () => false,
      isReconnectInFlight: () => false,
      getLastInboundAt: () => socket.lastInboundAt,
      reconnect: () => note("reconnect"),
    },
  );
  watchdog.start();
});

afterEach(() => {
  watchdog.stop();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test("missing turns are requested over an open socket, except during a pause", () => {
  match.isPaused = true;
  vi.advanceTimersByTime(30_000);
  expect(calls).toEqual([]);
  match.isPaused = false;
  vi.advanceTimersByTime(2000);
  watchdog.noteTurn();
  // One second short of the 25 s stall limit, so no third request follows.
  vi.advanceTimersByTime(24_000);
  expect(calls).toEqual(["resync 31", "resync 32"]);
});

test("a rejoin without progress is repeated", () => {
  vi.advanceTimersByTime(20_000);
  match.isCatchingUp = true;
  vi.advanceTimersByTime(20_000);
  watchdog.noteCatchUpProgress();
  // Progress at 40 allows 25 s more. Each forced request restarts that period, hence 65 and 90.
  vi.advanceTimersByTime(55_000);
  expect(calls).toEqual(["force 65", "force 90"]);
});

test("a closed socket is replaced, after longer and longer waits", () => {
  socket.isOpen = false;
  // The allowed silence doubles from 15 s to its cap of 30 s, so later waits stay at 30 s.
  vi.advanceTimersByTime(100_000);
  expect(calls).toEqual(["reconnect 20", "reconnect 50", "reconnect 80"]);
  watchdog.noteForeground();
  // The return at 100 restores the 15 s limit, which must be exceeded: 115 is too early.
  vi.advanceTimersByTime(16_000);
  expect(calls.at(-1)).toBe("reconnect 116");
});

test("silence is reported sooner after a turn than after a heartbeat, and never in a pause", () => {
  vi.advanceTimersByTime(10_000);
  // Three checks use up the count after a turn, and the fourth reports, once.
  expect(silences).toEqual([4]);
  watchdog.noteMessage();
  vi.advanceTimersByTime(5000);
  watchdog.noteMessage();
  vi.advanceTimersByTime(10_000);
  expect(silences).toEqual([4, 24]);
  watchdog.noteTurn();
  match.isPaused = true;
  vi.advanceTimersByTime(10_000);
  expect(silences).toEqual([4, 24]);
});

test("the time for which the page was suspended does not count as silence", () => {
  vi.advanceTimersByTime(2000);
  vi.setSystemTime(Date.now() + 3_600_000);
  // Only the third check runs, despite the hour that passed.
  vi.advanceTimersByTime(1000);
  expect(silences).toEqual([]);
});
