import { execFileSync } from "node:child_process";
import { createHash, type Hash } from "node:crypto";
import { existsSync, readdirSync, readFileSync, statSync, writeFileSync } from "node:fs";
import { fileURLToPath } from "node:url";
import { lockCheckout } from "../lockCheckout.mjs";

const root = fileURLToPath(new URL("../../", import.meta.url));
const sources = [
  "src/client",
  "src/protocol",
  "src/simulation",
  "public/lang",
  "public/version.txt",
  "package-lock.json",
];
/** Goes with the build that it tells of. */
const record = `${root}dist/.sources`;

/** Builds the page, unless the last build was made of the same files. */
export async function buildPage(): Promise<void> {
  const pages = readdirSync(root).filter((name) => /\.html$|^vite\.config/.test(name));
  const fingerprint = createHash("sha256");
  for (const name of [...sources, ...pages]) addFiles(fingerprint, name);
  const madeOf = fingerprint.digest("hex");
  const isBuilt = () => existsSync(record) && readFileSync(record, "utf8") === madeOf;
  if (isBuilt()) return;
  await lockCheckout((lock) => {
    // Another process may have built it meanwhile.
    if (isBuilt()) return;
    console.log("Building the page ...");
    // In a process of its own, whose memory goes with it.
    execFileSync(process.execPath, ["node_modules/vite/bin/vite.js", "build", "--logLevel=warn"], {
      cwd: root,
      stdio: ["inherit", "inherit", "inherit", lock],
    });
    writeFileSync(record, madeOf);
  });
}

function addFiles(fingerprint: Hash, name: string): void {
  fingerprint.update(name);
  if (!statSync(root + name).isDirectory()) fingerprint.update(readFileSync(root + name));
  else for (const child of readdirSync(root + name)) addFiles(fingerprint, `${name}/${child}`);
}
