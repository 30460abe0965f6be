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
  "tools/server/buildPage.ts",
];
/** Deleted together with the build that it describes. */
const fingerprintFile = `${root}dist/.sources`;

/** Builds the page, unless the last build was made from the same files. */
export async function buildPage(): Promise<void> {
  const pages = readdirSync(root).filter((name) => /\.html$|^vite\.config/.test(name));
  const fingerprint = createHash("sha256");
  for (const name of [...sources, ...pages]) addFiles(fingerprint, name);
  const sourceHash = fingerprint.digest("hex");
  const isBuilt = () =>
    existsSync(fingerprintFile) && readFileSync(fingerprintFile, "utf8") === sourceHash;
  if (isBuilt()) return;
  await lockCheckout((lock) => {
    // Another process may have built it meanwhile.
    if (isBuilt()) return;
    console.log("Building the page ...");
    // A separate process, whose memory is free afterwards.
    execFileSync(process.execPath, ["node_modules/vite/bin/vite.js", "build", "--logLevel=warn"], {
      cwd: root,
      // Tests set NODE_ENV to "test". Players would then get a build for developers.
      env: { ...process.env, NODE_ENV: "production" },
      stdio: ["inherit", "inherit", "inherit", lock],
    });
    writeFileSync(fingerprintFile, sourceHash);
  });
}

function addFiles(fingerprint: Hash, name: string): void {
  fingerprint.update(name);
  if (!statSync(root + name).isDirectory()) fingerprint.update(readFileSync(root + name));
  else for (const child of readdirSync(root + name)) addFiles(fingerprint, `${name}/${child}`);
}
