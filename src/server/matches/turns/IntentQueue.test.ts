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

test("when everybody orders much, turns stay short, and whoever orders little does not wait", () => {
  const queue = new IntentQueue();
  const order = (clientID: string, orders: number) => {
    for (let tile = 0; tile < orders; tile++) queue.add({ type: "spawn", tile, clientID });
  };
  order("loud", 30);
  expect(queue.take()).toHaveLength(20);
  for (let i = 0; i < 120; i++) order(`loud ${i}`, 20);
  order("quiet", 3);
  const turn = queue.take() ?? [];
  expect(turn.length).toBeGreaterThan(450);
  expect(turn.length).toBeLessThanOrEqual(500);
  expect(turn.filter(({ clientID }) => clientID === "quiet")).toHaveLength(3);
});
