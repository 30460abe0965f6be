/*
 * Measures the speed of the simulation in fixed matches, or hands over to the benchmark of the
 * server or the page if the first argument names it. `bench` bundles measure.ts once, writes each
 * match as a job into a temporary file, and starts a new process for every run. Each process
 * prints its measurement as JSON, and `fastest` merges the runs of a match into one before the
 * table is printed.
 */
import { execFile } from "node:child_process";
import { mkdtemp, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { promisify } from "node:util";
import { GameMapType, mapDirectory } from "../../src/protocol/maps";
import type { GameConfig } from "../../src/protocol/match/gameConfig";
import { Difficulty, GameMapSize, GameMode, GameType } from "../../src/protocol/vocabulary";
import { InputError, readArguments, readCount, runProgram } from "../commandLine";
import { bundleProgram } from "../engines/bundle";
import { buildMaps, servedFolder } from "../maps/buildMaps";
import type { BenchJob, Measurement } from "./job";
import { describeMeasurements } from "./tables";

const usage = `npm run -s bench -- --runs N [--only "World"] [--ticks N]
  Plays fixed matches one after the other and reports their speed. Of several runs, the
  fastest time of every tick counts, since other programs can slow down a run.

npm run -s bench -- page [--help]
  Measures the built page, from the first visit to the tenth match.

npm run -s bench -- server [--help]
  Measures how many players a server can serve.

npx vitest bench --run ["TileSet"]
  Measures single parts of the simulation with the files named *.bench.ts.`;

const world: GameConfig = {
  gameMap: GameMapType.World,
  gameMapSize: GameMapSize.Normal,
  gameMode: GameMode.FFA,
  gameType: GameType.Singleplayer,
  difficulty: Difficulty.Medium,
  nations: "default",
  bots: 400,
  donateGold: false,
  donateTroops: false,
  infiniteGold: false,
  infiniteTroops: false,
  instantBuild: false,
  randomSpawn: false,
};

interface BenchMatch {
  config: GameConfig;
  ticks: number;
}

/**
 * The keys are the values that `--only` accepts, and they must match exactly. Matches are played
 * in this order.
 */
const matches: Record<string, BenchMatch> = {
  World: { config: world, ticks: 18_000 },
  "World, bombs sink land": {
    config: { ...world, difficulty: Difficulty.Impossible, waterNukes: true },
    ticks: 9000,
  },
  "Giant World Map": { config: { ...world, gameMap: GameMapType.GiantWorldMap }, ticks: 6000 },
};

async function bench(): Promise<void> {
  const { values } = readArguments({
    options: {
      only: { type: "string" },
      ticks: { type: "string" },
      runs: { type: "string", default: "1" },
      help: { type: "boolean" },
    },
  });
  if (values.help || process.argv.length === 2) {
    console.log(usage);
    return;
  }
  // Without `--only`, each name is compared with itself, so all of them stay.
  const names = Object.keys(matches).filter((name) => name === (values.only ?? name));
  if (names.length === 0) {
    throw new InputError(`--only: expected one of "${Object.keys(matches).join('", "')}"`);
  }
  // Stays undefined without `--ticks`, so that `prepare` falls back to the match's own number.
  const ticks = values.ticks === undefined ? undefined : readCount("ticks", values.ticks);
  const runs = readCount("runs", values.runs);

  const folder = await mkdtemp(join(tmpdir(), "quellmark-bench-"));
  try {
    const program = fileURLToPath(new URL("./measure.ts", import.meta.url));
    const script = await bundleProgram(program, folder);
    const jobFile = join(folder, "job.json");
    const measurements: [string, Measurement][] = [];
    for (const name of names) {
      // Every match overwrites the same file. That works because the runs of one match have ended
      // before the next job is written.
      await writeFile(jobFile, JSON.stringify(await prepare(matches[name], ticks)));
      const played: Measurement[] = [];
      while (played.length < runs) played.push(await play(script, jobFile));
      measurements.push([name, fastest(played)]);
    }
    console.log(describeMeasurements(measurements));
  } finally {
    // Also runs after a failed match, so the bundled script and the job don't stay behind.
    await rm(folder, { recursive: true });
  }
}

/**
 * The default value applies only if `ticks` is undefined: the World match then has 18,000 ticks.
 */
async function prepare({ config, ticks: usualTicks }: BenchMatch, ticks = usualTicks) {
  const directory = mapDirectory(config.gameMap);
  await buildMaps([directory]);
  return {
    startInfo: { gameID: "benchAAA", lobbyCreatedAt: 0, config, players: [] },
    ticks,
    mapFolder: join(servedFolder, directory),
  } satisfies BenchJob;
}

async function play(script: string, jobFile: string): Promise<Measurement> {
  // `--expose-gc` provides the `gc` function that measure.ts calls before it reads the memory.
  const args = ["--expose-gc", script, jobFile];
  // The output has one number per tick, so the limit is raised to 1 << 26 bytes, which is 64 MiB.
  // A longer output makes the call fail.
  const { stdout } = await promisify(execFile)(process.execPath, args, { maxBuffer: 1 << 26 });
  return JSON.parse(stdout);
}

/**
 * Takes the minimum of each tick over all runs: [5, 9] and [7, 4] give [5, 4]. The load time is a
 * minimum, too, while the times of executions and the memory come from the first run. Needs at
 * least one run, and all with the same number of ticks.
 */
function fastest(runs: readonly Measurement[]): Measurement {
  const tickMs = runs[0].tickMs.map((_, tick) => Math.min(...runs.map((run) => run.tickMs[tick])));
  return { ...runs[0], loadMs: Math.min(...runs.map(({ loadMs }) => loadMs)), tickMs };
}

// The server and the page have separate benchmarks.
if (process.argv[2] === "server") await import("../server/bench");
else if (process.argv[2] === "page") await import("./page/bench");
else await runProgram(bench);
