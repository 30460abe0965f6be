/*
 * Measures how late turns reach the players of one server process, in tries with fewer and fewer
 * matches. Each try starts a fresh server in a temporary folder, forks helper processes that hold
 * the players, and starts the matches only when all helpers have filled their lobbies. The
 * helpers' reports and the server's usage become one table row. The table is printed after the
 * last try.
 */
import { execFileSync, fork } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, rmSync } from "node:fs";
import { availableParallelism, constants, setPriority, tmpdir } from "node:os";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { kill, type ServerProcess, startProcess } from "../../src/server/testing/serverProcess";
import { readArguments, readCount, runProgram } from "../commandLine";
import { distribution, sum, table } from "../figures";
import type { BenchReport, BenchTask } from "./benchPlayers";

/**
 * Limit for the 99th percentile, not for the mean. A try at exactly this value still counts as too
 * late.
 */
const maxLateMs = 20;
/** The next try has this share of the matches. */
const nextShare = 0.8;

const usage = `npm run -s bench -- server [--matches N] [--players N] [--seconds N]

Connects players to one server process over real sockets, and reports how late their
turns arrive. When more than one in a hundred is ${maxLateMs} ms late, it tries again with fewer matches.`;

interface Load {
  matches: number;
  /** Per match. */
  players: number;
  seconds: number;
}

await runProgram(async () => {
  const { values, positionals } = readArguments({
    allowPositionals: true,
    options: {
      matches: { type: "string", default: "100" },
      players: { type: "string", default: "50" },
      seconds: { type: "string", default: "30" },
      help: { type: "boolean" },
    },
  });
  if (values.help || positionals.some((word) => word !== "server")) {
    console.log(usage);
    return;
  }
  const players = readCount("players", values.players);
  const seconds = readCount("seconds", values.seconds);
  let matches = readCount("matches", values.matches);
  const rows = [
    ["matches", "players", "turns", "late", "99 %", "99.9 %", "dropped", "processor", "memory"],
  ];
  for (;;) {
    const { row, p99 } = await measure({ matches, players, seconds });
    rows.push(row);
    if (p99 < maxLateMs || matches === 1) break;
    // Rounding down makes the number shrink on each pass, so the loop reaches 1 and ends: 100, 80,
    // 64, 51, 40 and so on.
    matches = Math.max(1, Math.floor(matches * nextShare));
  }
  console.log(table(rows, []).join("\n"));
  console.log(`\nLateness in ms, the server's processor time in % of one core, memory per player.`);
});

async function measure({ matches, players, seconds }: Load) {
  const folder = mkdtempSync(join(tmpdir(), "quellmark-bench-"));
  // `BEHIND_PROXY` allows a different IP address for each player.
  const server = await startProcess(folder, { PORT: "0", BEHIND_PROXY: "1", GAME_ENV: "dev" });
  try {
    raisePriority(server.process.pid, constants.priority.PRIORITY_HIGHEST);
    // Taken before any player connects, so that the memory per player leaves out what the server
    // needs by itself.
    const idle = usageOf(server);
    // Half of the cores are left for the server and the rest. With 8 cores, 100 matches get 4
    // helpers, but 3 matches get 3, so that no helper is without a match.
    const helpers = Math.min(matches, Math.max(1, Math.floor(availableParallelism() / 2)));
    const starts = await Promise.all(
      Array.from({ length: helpers }, (_, helper) => {
        // The shares add up to exactly `matches`: 10 matches on 4 helpers give 2, 2, 3 and 3.
        const share = Math.floor((matches + helper) / helpers);
        return startPlayers({ origin: server.origin, helper, matches: share, players, seconds });
      }),
    );
    // Taken after the lobbies are full, so that the processor time covers the matches and not the
    // joining.
    const before = usageOf(server);
    const reports = await Promise.all(starts.map((play) => play()));
    const after = usageOf(server);
    const lateMs = reports.flatMap((report) => report.lateMs);
    const { mean, p99, p999 } = distribution(lateMs);
    const row = [
      `${matches}`,
      `${matches * players}`,
      `${lateMs.length}`,
      ...[mean, p99, p999].map((ms) => ms.toFixed(1)),
      `${sum(reports.map(({ dropped }) => dropped))}`,
      `${((100 * (after.seconds - before.seconds)) / seconds).toFixed(0)} %`,
      `${((after.kb - idle.kb) / matches / players).toFixed(0)} kB`,
    ];
    // `p99` is returned unrounded: 19.96 appears as 20.0 in the row and still passes the limit.
    return { row, p99 };
  } finally {
    // The server has to end before its folder is removed. Both also happen when a try fails.
    await kill(server);
    rmSync(folder, { recursive: true });
  }
}

/**
 * Starts a process whose players wait in their lobbies. Returns a function that starts the matches.
 */
async function startPlayers(task: BenchTask): Promise<() => Promise<BenchReport>> {
  const program = fileURLToPath(new URL("./benchPlayers.ts", import.meta.url));
  const helper = fork(program, { execArgv: ["--import", "tsx"] });
  raisePriority(helper.pid, constants.priority.PRIORITY_HIGH);
  helper.send(task);
  // This first message says that the lobbies are full. The next one, awaited after "play", is the
  // report.
  await once(helper, "message");
  return async () => {
    helper.send("play");
    const [report] = await once(helper, "message");
    return report as BenchReport;
  };
}

/** Other programs must not disturb the measurement. Only an administrator may do this. */
function raisePriority(pid: number | undefined, priority: number): void {
  try {
    setPriority(pid ?? 0, priority);
  } catch {
    console.error("Other programs may disturb the measurement.");
  }
}

function usageOf({ process: { pid } }: ServerProcess): { kb: number; seconds: number } {
  // The `=` after each column name leaves out the header, so that the output is just the two
  // values.
  const text = execFileSync("ps", ["-o", "rss=,time=", "-p", String(pid)], { encoding: "utf8" });
  const [kb, time] = text.trim().split(/\s+/);
  // Each step multiplies the total by 60 and adds the next part: "00:01:30" gives 0, then 1, then
  // 90 seconds.
  const seconds = time.split(/[-:]/).reduce((total, part) => total * 60 + Number(part), 0);
  return { kb: Number(kb), seconds };
}
