/*
 * Packs a match, its map and a bundled simulation so that any script engine can play it from the
 * command line. Each call of `digests` or `describe` writes a job file, starts a new process with
 * it and reads the result from its output. All runs share one temporary folder, which lasts until
 * `remove`, so call that only after every run has ended.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtemp, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { createInterface } from "node:readline";
import type { Readable } from "node:stream";
import { fileURLToPath } from "node:url";
import { mapDirectory } from "../../src/protocol/maps";
import { buildMaps, servedFolder } from "../maps/buildMaps";
import type { MatchScript } from "../match/runMatch";
import { bundleProgram } from "./bundle";
import type { MatchDigest } from "./digestState";
import type { ShellJob } from "./job";

const checkout = fileURLToPath(new URL("../..", import.meta.url));

/**
 * How to play, without the match itself, so that a run can't swap the match by accident.
 */
export type Playing = Partial<Omit<ShellJob, "startInfo" | "turns" | "mapFolder">>;

/** None of these ways to play a match may change its course. */
export const otherWays: Readonly<Record<string, Playing>> = {
  "in batches of 4 with questions in between": { batch: 4, withQueries: true },
  "in batches of 16 after another match": { batch: 16, ticksBefore: 600 },
};

/** A recorded match that every engine can play, each time in a fresh process. */
export class PortableMatch {
  /**
   * Numbers the job files, so that runs at the same time don't overwrite each other's job.
   */
  private runs = 0;

  private constructor(
    private readonly folder: string,
    private readonly script: string,
    private readonly match: Pick<ShellJob, "startInfo" | "turns" | "mapFolder">,
  ) {}

  /** `source` is the checkout whose simulation plays the match. */
  static async pack(
    { startInfo, turns = [] }: MatchScript,
    source = checkout,
  ): Promise<PortableMatch> {
    const folder = await mkdtemp(join(tmpdir(), "quellmark-engines-"));
    // Only the script comes from `source`. The map is built by this checkout in either case, so
    // two packs of one match play on the same map.
    const script = await bundleProgram(join(source, "tools/engines/playInShell.ts"), folder);
    const map = mapDirectory(startInfo.config.gameMap);
    await buildMaps([map]);
    const mapFolder = join(servedFolder, map);
    return new PortableMatch(folder, script, { startInfo, turns, mapFolder });
  }

  async digests(engine: string, playing: Playing = {}): Promise<MatchDigest[]> {
    const lines = await this.play(engine, playing);
    return lines.map((line) => JSON.parse(line));
  }

  /** The whole state after a tick, with a line for each value. */
  describe(engine: string, tick: number, playing: Playing = {}): Promise<string[]> {
    // `describe` comes last, so it wins over one in `playing`.
    return this.play(engine, { ...playing, describe: tick });
  }

  remove(): Promise<void> {
    return rm(this.folder, { recursive: true });
  }

  private async play(engine: string, playing: Playing): Promise<string[]> {
    const jobFile = join(this.folder, `job${this.runs++}.json`);
    // Later entries win: `playing` replaces the defaults. A key that is explicitly undefined does
    // so too, and then is missing from the JSON.
    const job: ShellJob = {
      digest: { from: 0, every: 100 },
      batch: 1,
      withQueries: false,
      ticksBefore: 0,
      ...this.match,
      ...playing,
    };
    await writeFile(jobFile, JSON.stringify(job));
    // Errors of the engine go straight to the terminal and don't mix with the results.
    const shell = spawn(engine, [this.script, "--", jobFile], {
      stdio: ["ignore", "pipe", "inherit"],
    });
    // The output has to be read while the process runs, since a full pipe would stall it. `once`
    // also rejects if the engine can't be started.
    const [lines] = await Promise.all([linesOf(shell.stdout), once(shell, "exit")]);
    // The exit code isn't looked at; only this last line proves a complete run. `pop` also takes
    // it out of the results.
    if (lines.pop() !== "done") {
      throw new Error(`${engine} did not get to the end: ${lines.join("\n").slice(-2000)}`);
    }
    return lines;
  }
}

async function linesOf(input: Readable): Promise<string[]> {
  const lines: string[] = [];
  for await (const line of createInterface({ input })) lines.push(line);
  return lines;
}
