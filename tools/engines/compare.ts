import { resolve } from "node:path";
import { parseArgs } from "node:util";
import { readRecord } from "../match/records";
import type { MatchScript } from "../match/runMatch";
import { firstDifference } from "./firstDifference";
import { stateParts } from "./matchState";
import { PortableMatch } from "./PortableMatch";
import { recordMatch } from "./recordMatch";

const usage = `npm run -s engines -- [--record FILE] [--ticks 2000] [--engines node,js102,jsc]
  [--against CHECKOUT]

Plays a match in several script engines, or with this simulation and that of another
checkout, and tells where two of them part.`;

const { values: options } = parseArgs({
  options: {
    record: { type: "string" },
    ticks: { type: "string", default: "2000" },
    engines: { type: "string", default: "node,js102,jsc" },
    against: { type: "string" },
    help: { type: "boolean" },
  },
});

async function script(): Promise<MatchScript> {
  if (options.record) return readRecord(options.record);
  const { startInfo, log } = await recordMatch(Number(options.ticks), () => {});
  return { startInfo, turns: log.turns };
}

async function compare(): Promise<(string | null)[]> {
  const played = await script();
  const match = await PortableMatch.pack(played);
  const [engine, ...others] = options.engines.split(",");
  const here = { name: engine, match, engine };
  if (options.against === undefined) {
    const differences = others.map((other) =>
      firstDifference(here, { name: other, match, engine: other }),
    );
    return Promise.all(differences).finally(() => match.remove());
  }
  const there = await PortableMatch.pack(played, resolve(options.against));
  // The private fields of an execution may have changed with the code.
  const parts = stateParts.filter((part) => part !== "executions");
  return Promise.all([
    firstDifference({ ...here, name: "here" }, { name: "there", match: there, engine }, parts),
  ]).finally(() => Promise.all([match.remove(), there.remove()]));
}

if (options.help) {
  console.log(usage);
} else {
  console.log = console.info = console.warn = () => {};
  const differences = (await compare()).filter((difference) => difference !== null);
  process.stdout.write(`${differences.join("\n") || "All play the same match."}\n`);
  if (differences.length > 0) process.exitCode = 1;
}
