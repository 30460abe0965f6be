import { expect, test } from "vitest";
import { IntentQueue } from "./IntentQueue";

test("a match that was paused twice goes on at the first resume", () => {
  const queue = new IntentQueue();
  const press = (paused: boolean) => queue.add({ type: "toggle_pause", paused, clientID: "host" });
  press(true);
  expect(queue.take()).toHaveLength(1);
  press(true);
  expect(queue.take()).toBeUndefined();
  press(false);
  expect(queue.take()).toMatchObject([{ paused: false }]);
  expect(queue.take()).toEqual([]);
});

test("a player who was away has all orders in turns of 2 s, and keeps nobody else waiting", () => {
  const queue = new IntentQueue();
  const order = (clientID: string, orders: number) => {
    for (let tile = 0; tile < orders; tile++) queue.add({ type: "spawn", tile, clientID });
  };
  order("away", 64);
  order("quiet", 3);
  const turns = Array.from({ length: 20 }, () => queue.take() ?? []);
  expect(turns[0].filter(({ clientID }) => clientID === "quiet")).toHaveLength(3);
  expect(turns[0].length).toBeLessThan(10);
  expect(turns.flat()).toHaveLength(67);
});
