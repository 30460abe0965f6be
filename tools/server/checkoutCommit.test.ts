/*
 * Checks `checkoutCommit` against a real git repository in a temporary folder, first with a new
 * file outside the listed sources, then with an edited file inside them.
 */
import { execFileSync } from "node:child_process";
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { checkoutCommit } from "./checkoutCommit";

test("a changed source makes another build, a backup file in the checkout does not", () => {
  const folder = mkdtempSync(join(tmpdir(), "quellmark-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const git = (...args: string[]) => execFileSync("git", args, { cwd: folder, encoding: "utf8" });
  mkdirSync(join(folder, "src"));
  writeFileSync(join(folder, "src/match.ts"), "1");
  git("init", "--quiet");
  git("add", ".");
  // The name and address are set for this command only, since git refuses to commit without them
  // on a machine that has no configuration.
  git("-c", "user.name=Fox", "-c", "user.email=fox@play.example", "commit", "--quiet", "-m", "x");

  writeFileSync(join(folder, "backup.db"), "");
  expect(checkoutCommit(folder)).toBe(git("rev-parse", "HEAD").trim());
  writeFileSync(join(folder, "src/match.ts"), "2");
  expect(checkoutCommit(folder)).toBeUndefined();
});
