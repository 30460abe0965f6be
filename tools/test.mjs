// Checks everything: format, lint, types, build and tests. Its last line counts the tests.
import { mkdirSync, readFileSync, rmSync } from "node:fs";
import { installPackages, root, run } from "./setup.mjs";

const tool = (...args) => run("npx", ["--no-install", ...args]);

/** Work that runs beside the steps: one needs a single core, the other the network. */
let compiling;
let installing;

const steps = {
  packages: async () => {
    const isUnpacked = await new Promise((resolve, reject) => {
      compiling = installPackages(".", () => resolve(true));
      compiling.then(resolve, reject);
    });
    if (!isUnpacked) return false;
    installing = tool("tsx", "tests/installPrograms.ts");
    return true;
  },
  "format and lint": () => tool("biome", "check", "--error-on-warnings"),
  types: () => tool("tsc", "--noEmit"),
  "types of the oldest browsers": () => tool("tsc", "--project", "tsconfig.page.json"),
  maps: () => tool("tsx", "tools/maps/build.ts"),
  build: () => tool("vite", "build"),
  "compiled packages": () => compiling,
  programs: () => installing,
  tests: runTests,
};
const counts = { passed: 0, failed: 0 };
const failures = [];

async function runTests() {
  const cache = `${root}node_modules/.cache`;
  const report = `${cache}/tests.json`;
  mkdirSync(cache, { recursive: true });
  rmSync(report, { force: true });
  const reporters = ["--reporter=default", "--reporter=json", `--outputFile.json=${report}`];
  const succeeded = await tool("vitest", "run", ...reporters);
  const { numPassedTests, numFailedTests } = JSON.parse(readFileSync(report, "utf8"));
  counts.passed = numPassedTests;
  counts.failed = numFailedTests;
  return succeeded && numPassedTests > 0;
}

for (const [name, step] of Object.entries(steps)) {
  console.log(`\n== ${name}`);
  try {
    if (await step()) continue;
  } catch (error) {
    console.error(String(error));
  }
  failures.push(name);
  // No other step can run without the packages.
  if (name === "packages") break;
}

if (failures.length > 0) console.error(`\nFailed: ${failures.join(", ")}`);
// A failed step counts, too, so that the last line never looks clean after a failure.
const stepsWithoutTests = failures.filter((name) => name !== "tests" || counts.failed === 0);
console.log(`${counts.passed} passed, ${counts.failed + stepsWithoutTests.length} failed`);
process.exitCode = failures.length > 0 ? 1 : 0;
