import { setImmediate } from "node:timers/promises";

const stepLength = 50;

/** Calls `act` for each item, with breaks in which the turns of matches can be sent. */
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
