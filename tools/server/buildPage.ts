import { execFileSync } from "node:child_process";
import { readdirSync, statSync } from "node:fs";
import { fileURLToPath } from "node:url";

const root = fileURLToPath(new URL("../../", import.meta.url));
const sources = ["src/client", "src/protocol", "src/simulation", "package-lock.json"];

/** Builds the page, unless the last build knows all that has changed. */
export function buildPage(): void {
  const pages = readdirSync(root).filter((name) => /\.html$|^vite\.config/.test(name));
  if (newest(["dist"]) > newest([...sources, ...pages])) return;
  console.log("Building the page ...");
  // In a process of its own, whose memory goes with it.
  execFileSync(process.execPath, ["node_modules/vite/bin/vite.js", "build", "--logLevel=warn"], {
    cwd: root,
    stdio: "inherit",
  });
}

/** When the newest of these, or of the files in them, was written. */
function newest(names: readonly string[]): number {
  const times = names.map((name) => {
    const facts = statSync(root + name, { throwIfNoEntry: false });
    if (!facts?.isDirectory()) return facts?.mtimeMs ?? 0;
    return newest(readdirSync(root + name).map((child) => `${name}/${child}`));
  });
  return Math.max(0, ...times);
}
