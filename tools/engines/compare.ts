/*
 * Plays one match in several ways and prints the first difference of each pair. The match is read
 * or recorded once and packed, and then every comparison replays the same turns. The first engine
 * is the reference for the other engines and for the other ways to play. With `--against` there is
 * a single comparison, of two checkouts in that first engine. The exit code is 1 if anything
 * differs.
 */
import { spawnSync } from "node:child_process";
import { existsSync } from "node:fs";
import { join } from "node:path";
import { programs } from "../../tests/programs";
import { InputError, readArguments, readCount, runProgram } from "../commandLine";
import { readRecord } from "../match/records";
import type { MatchScript } from "../match/runMatch";
import { firstDifference, type Run } from "./firstDifference";
import { stateParts } from "./matchState";
import { otherWays, PortableMatch } from "./PortableMatch";
import { recordMatch } from "./recordMatch";

const usage = `npm run -s engines -- [--record FILE] [--ticks 2000] [--engines node,js102,jsc]
  [--against CHECKOUT]

Plays a match in several script engines, with questions of a page, and after another match.
With --against, plays it with this simulation and that of another checkout. Reports the first
difference.`;

interface Options {
  record?: string;
  /**
   * Still text here. It is checked only when a match is recorded, and ignored with `record`.
   */
  ticks: string;
  engines: string;
  against?: string;
}

async function script({ record, ticks }: Options): Promise<MatchScript> {
  if (record !== undefined) return readRecord(record);
  const { startInfo, log } = await recordMatch(readCount("ticks", ticks), () => {});
  return { startInfo, turns: log.turns };
}

/** Returns a text for every pair that differs, and null for the others. */
async function compare(options: Options): Promise<(string | null)[]> {
  const engines = options.engines.split(",");
  // `error` is set if the program can't be started. An engine that starts and then fails still
  // counts as present.
  const missing = engines.filter((engine) => spawnSync(engine, ["-e", "0"]).error);
  if (missing.length > 0) {
    const { spiderMonkey, javaScriptCore } = programs;
    throw new InputError(
      `--engines: there is no program ${missing.join(" or ")}. ` +
        `Debian has js102 in ${spiderMonkey.debianPackage} and jsc in ${javaScriptCore.debianPackage}`,
    );
  }
  const { against } = options;
  // Looks for the very file that `pack` will bundle, before time is spent on recording a match.
  if (against !== undefined && !existsSync(join(against, "tools/engines/playInShell.ts"))) {
    throw new InputError(`--against: there is no checkout in "${against}"`);
  }
  const played = await script(options);
  const match = await PortableMatch.pack(played);
  const packed = [match];
  // With "node,js102,jsc", node is compared with js102, with jsc, and with itself in each of the
  // other ways.
  const [engine, ...others] = engines;
  const here = { name: "here", match, engine };
  const differences: Promise<string | null>[] = [];
  if (against === undefined) {
    const runs: Run[] = others.map((other) => ({ name: other, match, engine: other }));
    for (const [way, playing] of Object.entries(otherWays)) {
      runs.push({ name: `${engine} ${way}`, match, engine, playing });
    }
    // Not awaited here, so the comparisons run side by side. All runs are from this checkout, so
    // the reference goes by the name of its engine.
    for (const run of runs) differences.push(firstDifference({ ...here, name: engine }, run));
  } else {
    const there = {
      name: "there",
      match: await PortableMatch.pack(played, against),
      engine,
    };
    packed.push(there.match);
    // The private fields of an execution may have changed with the code.
    const parts = stateParts.filter((part) => part !== "executions");
    differences.push(firstDifference(here, there, parts));
  }
  // Waits for every comparison even if one fails, because the others still need the folders that
  // are removed next. `Promise.all` then passes a failure on, after the cleanup.
  await Promise.allSettled(differences);
  await Promise.all(packed.map((one) => one.remove()));
  return Promise.all(differences);
}

await runProgram(async () => {
  const { values } = readArguments({
    options: {
      record: { type: "string" },
      ticks: { type: "string", default: "2000" },
      engines: { type: "string", default: "node,js102,jsc" },
      against: { type: "string" },
      help: { type: "boolean" },
    },
  });
  if (values.help) {
    console.log(usage);
    return;
  }
  // Keeps messages of the code that runs in this process out of the report. This has to come after
  // the usage text, and the report itself bypasses `console`. `console.error` still works, and
  // `runProgram` needs it.
  console.log = console.info = console.warn = () => {};
  const differences = (await compare(values)).filter((difference) => difference !== null);
  process.stdout.write(`${differences.join("\n") || "There is no difference."}\n`);
  if (differences.length > 0) process.exitCode = 1;
});
