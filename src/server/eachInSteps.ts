import { setImmediate } from "node:timers/promises";

const stepLength = 50;

/** Goes through many sockets, and lets the turns of the matches pass in between. */
export async function eachInSteps<Item>(
  items: Iterable<Item>,
  act: (item: Item) => void,
): Promise<void> {
  let done = 0;
  for (const item of items) {
    act(item);
    if (++done % stepLength === 0) await setImmediate();
  }
}
