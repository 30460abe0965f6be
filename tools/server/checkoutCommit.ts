import { execFileSync } from "node:child_process";

/** The files that determine the course of a match. */
const sources = ["src", "maps", "tools/maps", "package-lock.json"];

/** The current commit. Undefined if these files have been changed since. */
export function checkoutCommit(folder = "."): string | undefined {
  // With `--git-dir`, git accepts a folder that belongs to another user.
  const git = (...args: string[]) =>
    execFileSync("git", ["--git-dir=.git", ...args], {
      cwd: folder,
      encoding: "utf8",
      stdio: ["ignore", "pipe", "ignore"],
    }).trim();
  try {
    return git("status", "--porcelain", "--", ...sources) === ""
      ? git("rev-parse", "HEAD")
      : undefined;
  } catch {
    return undefined;
  }
}
