/*
 * Tests the order in which `JobQueue` begins the jobs of competing owners. The jobs from
 * `openQueue` hold their thread until the test calls `endNext`, so `begun` shows whom the queue
 * chose each time a thread became free.
 */
import { expect, test } from "vitest";
import { JobQueue } from "./JobQueue";

/** Adds jobs that run until `endNext` ends them, and lists them in the order in which they begin. */
function openQueue(threads: number) {
  const queue = new JobQueue(threads);
  const begun: string[] = [];
  const running: (() => void)[] = [];
  const add = (name: string, owners = [name], turns = 10_000) => {
    void queue.run(owners, turns, async () => {
      begun.push(name);
      await new Promise<void>((resolve) => running.push(resolve));
    });
  };
  // `setImmediate` fires after the pending promise callbacks, so the queue has settled both before
  // a job is ended and after it.
  const nextRound = () => new Promise((resolve) => setImmediate(resolve));
  const endNext = async () => {
    await nextRound();
    running.shift()?.();
    await nextRound();
  };
  return { add, begun, endNext };
}

test("the jobs of one owner delay neither the only job of another, nor that of a neighbour", async () => {
  const { add, begun, endNext } = openQueue(1);
  for (let i = 0; i < 60; i++) add("crowd");
  await endNext();
  add("duel", ["winner", "crowd"]);
  add("other");
  add("neighbour", ["crowd"]);
  // There are 60 + 3 = 63 jobs, so 70 rounds end them all. The surplus rounds find `running` empty
  // and do nothing.
  for (let i = 0; i < 70; i++) await endNext();
  expect(begun.slice(0, 5)).toEqual(["crowd", "crowd", "duel", "other", "neighbour"]);
  // The job with two owners has run only once, and keeps no thread.
  expect(begun).toHaveLength(63);
});

test("the last thread is kept for owners without a running job", async () => {
  const { add, begun, endNext } = openQueue(3);
  for (let i = 0; i < 60; i++) add("crowd");
  // The crowd may hold only two of the three threads: two of its jobs begin at once, the third
  // when the first has ended.
  await endNext();
  expect(begun).toEqual(["crowd", "crowd", "crowd"]);
  add("duel");
  add("other");
  await endNext();
  expect(begun.slice(3)).toEqual(["duel", "other"]);
});

test("a stream of new owners keeps nobody out", async () => {
  const { add, begun, endNext } = openQueue(1);
  // Each of these jobs counts ten times as much as a guest's, which puts their owner far behind
  // the newcomers.
  for (let i = 0; i < 3; i++) add("regular winner", undefined, 100_000);
  for (let i = 0; i < 100; i++) {
    add(`guest ${i}`);
    add(`further guest ${i}`);
    await endNext();
  }
  expect(begun.filter((name) => name === "regular winner")).toHaveLength(3);
});

test("an owner's job also runs while a neighbour keeps adding more", async () => {
  const { add, begun, endNext } = openQueue(1);
  for (const name of ["first", "early", "late"]) add(name, ["crowd"]);
  // Two jobs join for each one that ends, so taking only the latest job would never reach "early".
  for (let i = 0; i < 10; i++) {
    add("flood", ["crowd"]);
    add("flood", ["crowd"]);
    await endNext();
  }
  expect(begun).toEqual(expect.arrayContaining(["early", "late"]));
});
