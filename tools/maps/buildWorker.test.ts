/*
 * Forks the map worker and checks that losing its parent's channel during a build gives exit code
 * 0 and no signal.
 */
import { fork } from "node:child_process";
import { once } from "node:events";
import { fileURLToPath } from "node:url";
import { expect, test } from "vitest";

test("a builder ends without an error when the server ends before the map is built", async () => {
  const program = fileURLToPath(new URL("./buildWorker.ts", import.meta.url));
  const worker = fork(program, { execArgv: ["--import", "tsx"] });
  const build = () => worker.send(["nowhere", "nowhere"]);
  build();
  // The first answer proves that the worker has loaded and handles messages.
  await once(worker, "message");
  build();
  worker.disconnect();
  expect(await once(worker, "exit")).toEqual([0, null]);
});
