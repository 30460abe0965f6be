/*
 * Runs the real `TurnIntake` with a fake page, a fake transport and animation frames that advance
 * only when a test calls `nextFrame`. The helpers build server messages from turn numbers, and
 * `openIntake` records the number of every turn that reaches the consumer. The tests then compare
 * this record, and often the resync requests, with what the messages should lead to.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type {
  ServerMessage,
  ServerRejoinChunkMessage,
} from "../../../../protocol/connection/serverMessages";
import type { Turn } from "../../../../protocol/match/intents";
import { turnsChecksum } from "../../../../protocol/match/turnsChecksum";
import { testStartInfo } from "../../../../simulation/testing/testMatch";
import { wait } from "../../../foundation/wait";
import { emptyTurn } from "./emptyTurns";
import { TurnIntake } from "./TurnIntake";

/**
 * The requested frames by their id. A cancelled one is removed, so the size shows how many are
 * still waiting.
 */
let frames: Map<number, () => void>;
let page: EventTarget & { visibilityState: string };

beforeEach(() => {
  frames = new Map();
  // A real event target, so that a test can dispatch `visibilitychange` to the code that listens
  // for it.
  page = Object.assign(new EventTarget(), {
    visibilityState: "visible",
    querySelector: () => null,
  });
  vi.stubGlobal("document", page);
  let frame = 0;
  vi.stubGlobal("requestAnimationFrame", (callback: () => void) => {
    frames.set(++frame, callback);
    return frame;
  });
  vi.stubGlobal("cancelAnimationFrame", (id: number) => frames.delete(id));
  vi.spyOn(console, "error").mockImplementation(() => {});
  vi.spyOn(console, "warn").mockImplementation(() => {});
});

afterEach(() => {
  vi.unstubAllGlobals();
});

async function nextFrame(): Promise<void> {
  const due = [...frames.values()];
  // Cleared before the callbacks run, because a callback may request another frame, which has to
  // wait for the next call.
  frames.clear();
  for (const callback of due) callback();
  await new Promise((resolve) => setImmediate(resolve));
}

function numbers(first: number, last: number): number[] {
  // Includes both ends: `numbers(2, 4)` gives 2, 3 and 4.
  return Array.from({ length: last - first + 1 }, (_, i) => first + i);
}

function turnsOf(...turnNumbers: number[]): Turn[] {
  return turnNumbers.map(emptyTurn);
}

const list = (...turnNumbers: number[]): ServerMessage => ({
  type: "start",
  turns: turnsOf(...turnNumbers),
  gameStartInfo: testStartInfo(),
  lobbyCreatedAt: 0,
});
const live = (turnNumber: number): ServerMessage => ({ type: "turn", turn: emptyTurn(turnNumber) });
const emptyRange = (startTurn: number, endTurn: number): ServerMessage => ({
  type: "noop_turn_range",
  startTurn,
  endTurn,
});
/**
 * The checksum fits the turns, so the intake refuses such a chunk only for its `seq`, unless a
 * test replaces the checksum.
 */
const chunk = (seq: number, last: boolean, ...turnNumbers: number[]): ServerRejoinChunkMessage => {
  const turns = turnsOf(...turnNumbers);
  return { type: "rejoin_chunk", seq, last, turns, checksum: turnsChecksum(turns), nextTurn: 0 };
};

function openIntake() {
  const transport = { sendRejoinChunkAck: vi.fn(), resyncOrReconnect: vi.fn() };
  const intake = new TurnIntake(transport);
  const sent: number[] = [];
  const open = () =>
    intake.open({
      sendTurn: ({ turnNumber }) => sent.push(turnNumber),
      onLiveTurn: () => {},
      onCatchUpStarted: () => {},
      onCatchUpFinished: () => {},
    });
  const receive = async (...messages: ServerMessage[]) => {
    for (const message of messages) intake.receive(message);
    // Lets waiting promise callbacks finish, which is enough for short lists. Long ones pause in
    // between and need `vi.waitFor`.
    await new Promise((resolve) => setImmediate(resolve));
  };
  return { intake, transport, sent, open, receive };
}

it("sends every turn once and in order, even if others arrive during a long list", async () => {
  const { intake, transport, sent, open, receive } = openIntake();
  await receive(emptyRange(0, 2), live(3), list(...numbers(0, 99)));
  expect(sent).toEqual([]);
  open();
  // The list has more than 50 turns, so it is fed in parts of 25. The first part is sent within
  // `open` itself, before the first pause.
  expect(sent).toEqual(numbers(0, 24));

  intake.receive(live(100));
  intake.receive(live(101));
  // After a reconnect, the server sends all turns since the last one that the page has processed.
  intake.awaitRejoin();
  // `awaitRejoin` has dropped the waiting turns 100 and 101, but this list contains them again.
  // Its turns 25 to 99 are skipped, as the first list has delivered them by then.
  await receive(list(...numbers(25, 160)), live(161), emptyRange(162, 166));
  await vi.waitFor(() => expect(sent).toHaveLength(167));
  expect(sent).toEqual(numbers(0, 166));
  expect(intake.isCatchingUp()).toBe(false);
  expect(transport.resyncOrReconnect).not.toHaveBeenCalled();
});

it.each<[string, ServerMessage[], number[], resyncs: number[]]>([
  ["a list without some empty turns", [list(1, 4)], numbers(0, 4), []],
  ["an unsorted list", [list(2, 1, 0), live(3)], numbers(0, 3), []],
  ["a repeated turn", [list(0, 1), live(1), live(2)], numbers(0, 2), []],
  ["a missing turn", [list(0, 1), live(3)], [0, 1], [2]],
  ["a missing turn before empty ones", [list(), emptyRange(1, 3), live(4)], [], [0]],
  ["an invalid range", [list(), emptyRange(0, 5)], [], [0]],
  ["chunks", [chunk(0, false, 0, 1), live(3), chunk(1, true, 2)], numbers(0, 3), []],
  [
    "chunks that begin again",
    [chunk(0, false, 0, 1), list(2), chunk(0, true, 3)],
    numbers(0, 3),
    [],
  ],
  ["chunks out of order", [chunk(1, true, 2)], [], [0]],
  ["a damaged chunk", [{ ...chunk(0, true, 0), checksum: "0" }], [], [0]],
])("handles %s", async (_what, messages, expected, resyncs) => {
  const { transport, sent, open, receive } = openIntake();
  open();
  await receive();
  // One at a time, so that a list is finished before the next message arrives.
  for (const message of messages) await receive(message);
  expect(sent).toEqual(expected);
  // Each request names the first turn that is needed: after turns 0 and 1, a live turn 3 leads to
  // a request from 2.
  expect(transport.resyncOrReconnect.mock.calls.flat()).toEqual(resyncs);
  const chunks = messages.flatMap((message) => ("seq" in message ? [message.seq] : []));
  // Refused chunks are acknowledged too, since the intake does so before it checks them.
  expect(transport.sendRejoinChunkAck.mock.calls.flat()).toEqual(chunks);
});

it("requests the missing turns if there is a gap after a list", async () => {
  const { transport, sent, open, receive } = openIntake();
  await receive(list(0), live(2));
  open();
  await receive();
  expect(sent).toEqual([0]);
  // Turn 2 waited for the list and is tried after it. As turn 1 is missing, it isn't sent, and one
  // request from 1 follows.
  expect(transport.resyncOrReconnect.mock.calls).toEqual([[1]]);
});

it("spreads empty turns over several frames, with more per frame if many are queued", async () => {
  const { sent, open, receive } = openIntake();
  open();
  await receive();
  await receive(...numbers(0, 9).map((i) => emptyRange(5 * i, 5 * i + 4)));
  const steps: number[] = [];
  for (let before = 0; before < 50; before = sent.length) {
    await nextFrame();
    steps.push(sent.length - before);
  }
  // The number per frame depends on what is left: 50 turns allow 16, then 34 and 26 allow 8 each,
  // 18, 14 and 10 allow 4 each, and the last 6 go in pairs.
  expect(steps).toEqual([16, 8, 8, 4, 4, 4, 2, 2, 2]);

  await receive(emptyRange(50, 53), live(54));
  // No frame has run since: the live turn 54 first flushes the empty turns 50 to 53, to keep the
  // order.
  expect(sent).toEqual(numbers(0, 54));
});

it("needs no frames in a hidden page", async () => {
  const { sent, open, receive } = openIntake();
  open();
  await receive(emptyRange(0, 4), emptyRange(5, 9));
  expect(sent).toEqual([]);
  page.visibilityState = "hidden";
  page.dispatchEvent(new Event("visibilitychange"));
  await vi.waitFor(() => expect(sent).toEqual(numbers(0, 9)));
  // The frame requested while the page was visible must be gone as well, or it would still be
  // waiting here.
  expect(frames.size).toBe(0);
});

it("sends no turns after the match", async () => {
  const { intake, sent, open, receive } = openIntake();
  await receive(list(...numbers(0, 99)));
  open();
  intake.close();
  // Gives the pause after turn 24 time to end. The intake has no consumer by then, so the rest of
  // the list is never fed.
  await wait(20);
  await receive(live(25));
  expect(sent).toEqual(numbers(0, 24));
});
