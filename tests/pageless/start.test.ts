import { spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { createInterface } from "node:readline";
import { expect, onTestFinished, test } from "vitest";

test.skipIf(process.platform === "win32")("stopping npm also stops the server", async () => {
  const folder = mkdtempSync(join(tmpdir(), "quellmark-"));
  const npm = spawn("npm", ["start"], {
    env: { ...process.env, PORT: "0", HOST: "127.0.0.1", DATA_FOLDER: folder },
    stdio: ["ignore", "pipe", "inherit"],
    // Starts a new process group, so that the test can kill all processes that are left.
    detached: true,
  });
  onTestFinished(() => {
    try {
      process.kill(-Number(npm.pid), "SIGKILL");
    } catch {
      // No process is left.
    }
    rmSync(folder, { recursive: true });
  });
  const address = await new Promise<string>((resolve) => {
    createInterface({ input: npm.stdout }).on("line", (line) => {
      const [found] = /http:\S+$/.exec(line) ?? [];
      if (found) resolve(found);
    });
  });
  expect((await fetch(`${address}/health`)).status).toBe(200);
  npm.kill();
  // This event comes when all processes that could write to npm's output have ended.
  await once(npm, "close");
});
