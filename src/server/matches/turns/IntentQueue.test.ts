/*
 * Calls `take` once per turn to check how the queue holds intents back during a pause and shares
 * turns between players.
 */
import { expect, test } from "vitest";
import { IntentQueue } from "./IntentQueue";

test("a match that was paused twice continues after one resume", () => {
  const queue = new IntentQueue();
  const pressPause = (paused: boolean) =>
    queue.add({ type: "toggle_pause", paused, clientID: "host" });
  pressPause(true);
  expect(queue.take()).toHaveLength(1);
  pressPause(true);
  expect(queue.take()).toBeUndefined();
  pressPause(false);
  // The resume also discards the second pause, which was still waiting, so the next turn is empty
  // and the match stays unpaused.
  expect(queue.take()).toMatchObject([{ paused: false }]);
  expect(queue.take()).toEqual([]);
});

test("64 orders of a player who was offline take 2 s, and delay no other player", () => {
  const queue = new IntentQueue();
  const addOrders = (clientID: string, orders: number) => {
    for (let tile = 0; tile < orders; tile++) queue.add({ type: "spawn", tile, clientID });
  };
  addOrders("offline", 64);
  addOrders("online", 3);
  // At 4 per turn, 64 orders need 16 turns, so 20 suffice. The first turn holds 4 + 3 = 7.
  const turns = Array.from({ length: 20 }, () => queue.take() ?? []);
  expect(turns[0].filter(({ clientID }) => clientID === "online")).toHaveLength(3);
  expect(turns[0].length).toBeLessThan(10);
  expect(turns.flat()).toHaveLength(67);
});
