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
