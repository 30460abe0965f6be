import { expect, test } from "vitest";
import { JobQueue } from "./JobQueue";

/** Adds jobs that wait for the only thread, and returns the order in which they begin. */
function openQueue() {
  const queue = new JobQueue(1);
  const begun: string[] = [];
  const add = (name: string, owners = [name], turns = 10_000) =>
    queue.begin(owners, turns).then(() => void begun.push(name));
  const runNext = async () => {
    queue.end();
    await Promise.resolve();
  };
  return { add, begun, runNext };
}

test("the jobs of one owner do not delay the only job of another", async () => {
  const { add, begun, runNext } = openQueue();
  for (let i = 0; i < 60; i++) void add("crowd");
  await runNext();
  await runNext();
  void add("duel", ["winner", "crowd"]);
  void add("other");
  for (let i = 0; i < 4; i++) await runNext();
  expect(begun.slice(0, 7)).toEqual(["crowd", "crowd", "crowd", "duel", "other", "crowd", "crowd"]);
});

test("a stream of new owners keeps nobody out", async () => {
  const { add, begun, runNext } = openQueue();
  for (let i = 0; i < 3; i++) void add("regular winner", undefined, 100_000);
  for (let i = 0; i < 100; i++) {
    void add(`guest ${i}`);
    void add(`further guest ${i}`);
    await runNext();
  }
  expect(begun.filter((name) => name === "regular winner")).toHaveLength(3);
});
