/*
 * Runs the linter on a list of snippets and compares the lines it flags with those it should flag.
 * The snippets go into a temporary folder with a configuration of its own, so the project's
 * settings play no part.
 */
import { spawnSync } from "node:child_process";
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";

const different = [
  "list.map(Math.sin)",
  'Math["sin"](1)',
  "const { sin } = Math",
  "Math.random()",
  "crypto.randomUUID()",
  "globalThis.crypto.randomUUID()",
  "size ** 0.5",
  "size **= 0.5",
  "const clock = Date.now",
  "Date()",
  "new Date()",
  "list.map(performance.now)",
  "name.localeCompare(other)",
  "size.toLocaleString()",
  "name?.toLocaleUpperCase()",
  "new Intl.Collator()",
];
const sameEverywhere = ["list.map(Math.floor)", "pow(size, 0.5) * Math.PI", "size *= 2"];

test("the lint rule finds what differs between engines or machines", () => {
  const folder = mkdtempSync(join(tmpdir(), "quellmark-lint-"));
  // Registered before anything is written, so the folder also disappears when the test fails.
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const plugins = [join(import.meta.dirname, "determinism.grit")];
  // With the preset off, findings come from the plugin and not from the built-in rules.
  const config = { plugins, linter: { rules: { preset: "none" } } };
  writeFileSync(join(folder, "biome.json"), JSON.stringify(config));
  const lines = [...different, ...sameEverywhere];
  // Snippet `i` ends up on line `i + 1`, so each must fit on a single line.
  writeFileSync(join(folder, "code.js"), lines.join(";\n"));

  const biome = ["--no-install", "biome", "lint", "--reporter=github", "--max-diagnostics=none"];
  const { stdout } = spawnSync("npx", [...biome, `--config-path=${folder}`, folder]);
  const found = new Set(
    Array.from(String(stdout).matchAll(/,line=(\d+)/g), ([, line]) => Number(line)),
  );
  // Compares what was not flagged, so a missed snippet and a wrongly flagged one both fail. So
  // does a linter that did not run, as then nothing is flagged.
  expect(lines.filter((_, i) => !found.has(i + 1))).toEqual(sameEverywhere);
});
