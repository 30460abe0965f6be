import { execFile } from "node:child_process";
import { mkdtemp, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { parseArgs, promisify } from "node:util";
import type { GameConfig } from "../../src/protocol/gameConfig";
import { GameMapType, mapDirectory } from "../../src/protocol/maps";
import { Difficulty, GameMapSize, GameMode, GameType } from "../../src/protocol/vocabulary";
import { bundleProgram } from "../engines/bundle";
import { buildMaps, servedFolder } from "../maps/buildMaps";
import type { BenchJob, Measurement } from "./job";
import { describeMeasurements } from "./tables";

const usage = `npm run -s bench -- [--only "World"] [--ticks N] [--runs N]

Plays fixed matches one after the other and tells how fast they went. With several runs,
the fastest one of every tick counts: the others were held up by the machine.`;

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

const matches: Record<string, { config: GameConfig; ticks: number }> = {
  World: { config: world, ticks: 18_000 },
  "World, bombs sink land": {
    config: { ...world, difficulty: Difficulty.Impossible, waterNukes: true },
    ticks: 9000,
  },
  "Giant World Map": { config: { ...world, gameMap: GameMapType.GiantWorldMap }, ticks: 6000 },
};

const { values: options } = parseArgs({
  options: {
    only: { type: "string" },
    ticks: { type: "string" },
    runs: { type: "string", default: "1" },
    help: { type: "boolean" },
  },
});

async function bench(): Promise<void> {
  const folder = await mkdtemp(join(tmpdir(), "quellmark-bench-"));
  const program = fileURLToPath(new URL("./measure.ts", import.meta.url));
  const script = await bundleProgram(program, folder);
  const measurements: [string, Measurement][] = [];
  for (const [name, { config, ticks }] of Object.entries(matches)) {
    if (options.only !== undefined && options.only !== name) continue;
    const directory = mapDirectory(config.gameMap);
    await buildMaps([directory]);
    const job: BenchJob = {
      startInfo: { gameID: "benchAAA", lobbyCreatedAt: 0, config, players: [] },
      ticks: Number(options.ticks ?? ticks),
      mapFolder: join(servedFolder, directory),
    };
    const jobFile = join(folder, "job.json");
    await writeFile(jobFile, JSON.stringify(job));
    const runs: Measurement[] = [];
    for (let run = 0; run < Number(options.runs); run++) runs.push(await play(script, jobFile));
    measurements.push([name, fastest(runs)]);
  }
  await rm(folder, { recursive: true });
  console.log(describeMeasurements(measurements));
}

async function play(script: string, jobFile: string): Promise<Measurement> {
  const args = ["--expose-gc", script, jobFile];
  const { stdout } = await promisify(execFile)(process.execPath, args, { maxBuffer: 1 << 26 });
  return JSON.parse(stdout);
}

function fastest(runs: readonly Measurement[]): Measurement {
  const tickMs = runs[0].tickMs.map((_, tick) => Math.min(...runs.map((run) => run.tickMs[tick])));
  return { ...runs[0], loadMs: Math.min(...runs.map(({ loadMs }) => loadMs)), tickMs };
}

if (options.help) console.log(usage);
else await bench();
