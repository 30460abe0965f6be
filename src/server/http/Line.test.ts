/*
 * Checks how a line limits its callers: how much each may say, who must leave when the line is
 * flooded or full, and how costly messages are spread over time. The callers get fake sockets, and
 * the tests read from these whether a caller was closed or paused. The clock is fake too, so
 * allowances and delays change only when a test moves it on.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { Caller, Line } from "./Line";

beforeEach(() => void vi.useFakeTimers({ toFake: ["performance", "setTimeout"] }));
afterEach(() => void vi.useRealTimers());

/** Gives what lets it say so many short messages, and tells whether it is still there. */
function call(line: Line, countOldNews?: () => number): (messages: number) => boolean {
  let isOpen = true;
  const socket = {
    OPEN: 1 as const,
    get readyState() {
      return isOpen ? 1 : 2;
    },
    close() {
      isOpen = false;
    },
    pause() {},
    resume() {},
  } as const;
  const caller = new Caller(socket, line, () => false);
  if (countOldNews) caller.takeSeat(countOldNews);
  // The state is read after the last message, so a call with 0 messages only asks whether the
  // socket is still open.
  return (messages) => {
    for (let i = 0; i < messages; i++) caller.speak(0);
    return isOpen;
  };
}

test("a player may say more than a home screen, and once what a long match has brought", () => {
  const line = new Line();
  expect(call(line)(90)).toBe(true);
  expect(call(line)(110)).toBe(false);
  expect(call(line, () => 0)(490)).toBe(true);
  expect(call(line, () => 0)(510)).toBe(false);
  // The 3000 old messages are granted on top of what a seat allows, but only once: 3400 pass at
  // first, while 1000 are too many five seconds later.
  const fastPage = call(line, () => 3000);
  expect(fastPage(3400)).toBe(true);
  vi.advanceTimersByTime(5000);
  expect(fastPage(1000)).toBe(false);
});

test("who floods a line ends, and the neighbours play on", async () => {
  const line = new Line();
  const neighbours = [call(line), call(line, () => 0)];
  for (const say of neighbours) say(5);
  const players = Array.from({ length: 100 }, () => call(line, () => 0));
  const listeners = Array.from({ length: 100 }, () => call(line));
  for (const say of listeners) expect(say(50)).toBe(true);
  for (const say of players) say(400);
  const comesIn = vi.fn();
  // Not awaited here, since the newcomer has to wait until the flood has eased, which takes
  // between four and five seconds of fake time.
  void line.makeRoom().then(comesIn);
  expect(listeners.filter((say) => say(1))).toHaveLength(0);
  expect(players.filter((say) => say(1)).length).toBeLessThan(60);
  expect(neighbours.filter((say) => say(2))).toHaveLength(2);
  await vi.advanceTimersByTimeAsync(4000);
  expect(comesIn).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1000);
  expect(comesIn).toHaveBeenCalledWith(true);
});

test("a full line has room for whoever wants to play, until all on it do", async () => {
  const line = new Line();
  // With the listener, this makes 1000 sockets. The listener has no seat, so it is the one that
  // goes.
  const players = Array.from({ length: 999 }, () => call(line, () => 0));
  const listener = call(line);
  expect(await line.makeRoom()).toBe(true);
  expect(listener(0)).toBe(false);
  players.push(call(line, () => 0));
  expect(await line.makeRoom()).toBe(false);
});

test.each([
  { messages: "costly messages", workMs: 100, areTurnsLate: true, heard: 3 },
  {
    messages: "costly messages that no turn waits for",
    workMs: 100,
    areTurnsLate: false,
    heard: 10,
  },
  { messages: "messages in which the machine pauses", workMs: 0, areTurnsLate: true, heard: 10 },
])("of ten $messages $heard are heard at once, and all in the end", async (situation) => {
  const { workMs, areTurnsLate, heard } = situation;
  let user = 0;
  const processor = vi.spyOn(process, "cpuUsage");
  // Like the real function, this counts in microseconds and returns the difference when it is
  // given an earlier reading.
  processor.mockImplementation((before) => ({ user: user - (before?.user ?? 0), system: 0 }));
  onTestFinished(() => processor.mockRestore());
  const socket = { OPEN: 1, readyState: 1, close() {}, pause: vi.fn(), resume: vi.fn() } as const;
  const caller = new Caller(socket, new Line(), () => areTurnsLate);
  const said: number[] = [];
  for (let i = 0; i < 10; i++) {
    caller.hear(0, () => {
      // Each message takes a second by the clock but only workMs of the processor, which is how a
      // pause of the machine differs from real work.
      vi.advanceTimersByTime(1000);
      user += 1000 * workMs;
      said.push(i);
    });
  }
  expect(said).toHaveLength(heard);
  await vi.advanceTimersByTimeAsync(600_000);
  expect(said).toEqual([0, 1, 2, 3, 4, 5, 6, 7, 8, 9]);
  // The expected number is 0 if the socket was never paused and otherwise 1, so even several
  // pauses must end in a single resume.
  expect(socket.resume).toHaveBeenCalledTimes(socket.pause.mock.calls.length && 1);
});
