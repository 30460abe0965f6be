// Checks everything: format, lint, types, build and tests. Its last line counts the tests.
import { mkdirSync, readFileSync, rmSync } from "node:fs";
import { installPackages, root, run } from "./setup.mjs";

installPackages();

const checks = [
  ["format and lint", "biome", ["check", "--error-on-warnings"]],
  ["types", "tsc", ["--noEmit"]],
  ["maps", "tsx", ["tools/maps/build.ts"]],
  ["build", "vite", ["build"]],
];
const failed = checks.filter(([name, command, args]) => {
  console.log(`\n== ${name}`);
  return !run("npx", ["--no-install", command, ...args]);
});

console.log("\n== tests");
const report = `${root}node_modules/.cache/tests.json`;
mkdirSync(`${root}node_modules/.cache`, { recursive: true });
rmSync(report, { force: true });
const reporters = ["--reporter=default", "--reporter=json", `--outputFile.json=${report}`];
const testsPass = run("npx", ["--no-install", "vitest", "run", ...reporters]);

let counts = { numPassedTests: 0, numFailedTests: 0 };
try {
  counts = JSON.parse(readFileSync(report, "utf8"));
} catch {
  console.error("The tests gave no report.");
}
for (const [name] of failed) console.error(`Failed: ${name}`);
const sound = testsPass && failed.length === 0 && counts.numPassedTests > 0;
// A check that fails counts like a failed test, so that the last line never looks clean.
const failures = Math.max(counts.numFailedTests + failed.length, sound ? 0 : 1);
console.log(`${counts.numPassedTests} passed, ${failures} failed`);
process.exitCode = sound ? 0 : 1;
