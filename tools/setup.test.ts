/*
 * Runs `installPackages` in several processes at once, with a shell script as their npm that
 * writes its steps to a file. The order of these steps shows whether two installs overlapped and
 * whether one was repeated needlessly.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import {
  cpSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from "node:fs";
import { tmpdir } from "node:os";
import { delimiter, join } from "node:path";
import { expect, onTestFinished, test, vi } from "vitest";

/** Takes half a second, and writes down when it begins and ends. */
const npm = `#!/bin/sh
echo "$1 begins" >> steps
sleep 0.5
mkdir -p node_modules
echo "$1 ends" >> steps
`;
const install = ["ci begins", "ci ends", "rebuild begins", "rebuild ends"];

test.skipIf(process.platform === "win32")(
  "only one of several processes installs, and the next one does when it is killed",
  async () => {
    const folder = mkdtempSync(join(tmpdir(), "quellmark-"));
    onTestFinished(() => rmSync(folder, { recursive: true }));
    mkdirSync(join(folder, "tools"));
    // `setup.mjs` finds the project's folder from its own location, so the copies install into the
    // temporary folder.
    for (const name of ["setup.mjs", "lockCheckout.mjs"]) {
      cpSync(new URL(name, import.meta.url), join(folder, "tools", name));
    }
    writeFileSync(join(folder, "package-lock.json"), "{}");
    writeFileSync(join(folder, "npm"), npm, { mode: 0o755 });
    const program = `
      import { installPackages } from "./tools/setup.mjs";
      process.exitCode = (await installPackages(".")) ? 0 : 1;`;
    // The temporary folder comes first in PATH, so its `npm` is found before the real one.
    const start = () =>
      spawn(process.execPath, ["--input-type=module", "--eval", program], {
        cwd: folder,
        env: { ...process.env, PATH: `${folder}${delimiter}${process.env.PATH}` },
        stdio: "ignore",
      });
    const steps = join(folder, "steps");

    const killed = start();
    // The first process must be in the middle of its install, holding the lock, before the others
    // start.
    await vi.waitUntil(() => existsSync(steps), 20_000);
    const others = [start(), start()];
    // Kills only this process. Its npm goes on and keeps the lock until it ends.
    killed.kill("SIGKILL");
    // Both succeed, but only one installs. The other gets the lock later and finds the packages
    // installed.
    const ends = await Promise.all(others.map((process) => once(process, "exit")));
    expect(ends).toEqual([
      [0, null],
      [0, null],
    ]);
    // The npm of the killed process ends before the next one begins.
    expect(readFileSync(steps, "utf8").trim().split("\n")).toEqual([
      "ci begins",
      "ci ends",
      ...install,
    ]);
  },
);
