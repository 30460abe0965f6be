import { execFileSync } from "node:child_process";

/** What decides how a match goes. */
const sources = ["src", "maps", "tools/maps", "package-lock.json"];

/** The commit that runs here. Undefined where these files are not exactly those of one. */
export function checkoutCommit(folder = "."): string | undefined {
  // Named, the folder may also belong to somebody else than who runs the server.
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
