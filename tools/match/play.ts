/*
 * Plays one match from the command line, either a new one or a recorded one. Both kinds become a
 * script for `runMatch`, and the finished match then feeds the record file, the picture and the
 * printed result, in this order. The result goes to standard output, while progress and the
 * comparison with a record go to standard error.
 */
import { access, constants, writeFile } from "node:fs/promises";
import { dirname } from "node:path";
import { InputError, runProgram } from "../commandLine";
import type { MatchLog } from "./MatchLog";
import { type MatchOptions, readOptions, usage } from "./options";
import { drawMatch } from "./picture";
import { readRecord, saveRecord } from "./records";
import { describeProgress, describeRanking, summarize } from "./report";
import { type Match, type MatchScript, runMatch } from "./runMatch";

const PROGRESS_MS = 500;

/** Shows the progress of the match in a terminal. */
function progressLine() {
  let last = 0;
  // The carriage return goes back to the start of the line and the escape sequence erases the
  // rest, so each text replaces the one before.
  const write = (text: string) => process.stderr.write(`\r\x1b[K${text}`);
  return {
    show(match: Match) {
      const now = performance.now();
      if (now - last < PROGRESS_MS) return;
      last = now;
      // One column stays free, since a text that wraps could not be erased by a single carriage
      // return.
      write(describeProgress(match).slice(0, process.stderr.columns - 1));
    },
    clear: () => write(""),
  };
}

async function readScript({ match }: MatchOptions): Promise<MatchScript> {
  if ("record" in match) return readRecord(match.record);
  // A new match has no `turns`, which later tells `play` that there is no record to compare with.
  return { startInfo: { ...match, lobbyCreatedAt: Date.now(), players: [] } };
}

/** Finds a missing folder before a long match, not after it. */
async function checkFolders(...files: (string | undefined)[]): Promise<void> {
  for (const file of files) {
    if (file === undefined) continue;
    await access(dirname(file), constants.W_OK).catch(() => {
      throw new InputError(`${file}: the folder is missing or cannot be written to`);
    });
  }
}

/** A difference is a fault of the simulation. */
function reportComparison({ comparedHashes, firstDifference }: MatchLog): void {
  // Compares with null because tick 0 would be a difference too. Setting the exit code, rather
  // than exiting, lets pending output finish.
  if (firstDifference !== null) {
    console.error(`The match differs from its record at tick ${firstDifference}.`);
    process.exitCode = 1;
  } else if (comparedHashes === 0) {
    console.error(
      "There was no hash to compare. `npm run -s engines -- --record FILE` compares engines.",
    );
  } else {
    console.error(`All ${comparedHashes} hashes of the record agree.`);
  }
}

async function play(args: readonly string[]): Promise<void> {
  if (args.includes("--help")) {
    console.log(usage);
    return;
  }
  const options = readOptions(args);
  await checkFolders(options.save, options.picture);
  const script = await readScript(options);

  // Holds on to the real function before it is replaced below. With `--json` or without a terminal
  // there is no progress line, and the messages go to standard error instead of being dropped.
  const { log } = console;
  const isWatched = process.stderr.isTTY && !options.json;
  const progress = progressLine();
  // The simulation's messages must not mix with the result or the progress line.
  console.log = console.info = console.warn = isWatched ? () => {} : console.error;
  const match = await runMatch(script, options.ticks, isWatched ? progress.show : () => {});
  if (isWatched) progress.clear();
  // Has to happen before the result is printed, or it would vanish or land on standard error. Only
  // `log` is restored; `info` and `warn` stay redirected.
  console.log = log;

  if (options.save !== undefined) await saveRecord(options.save, match);
  if (options.picture !== undefined) await writeFile(options.picture, await drawMatch(match));
  console.log(options.json ? JSON.stringify(summarize(match)) : describeRanking(match));
  if (script.turns) reportComparison(match.log);
}

await runProgram(() => play(process.argv.slice(2)));
