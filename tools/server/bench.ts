import { execFileSync, fork } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, rmSync } from "node:fs";
import { availableParallelism, tmpdir } from "node:os";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { kill, type ServerProcess, startProcess } from "../../src/server/testing/serverProcess";
import { readArguments, readCount, runProgram } from "../commandLine";
import { distribution, sum, table } from "../figures";
import type { BenchReport, BenchTask } from "./benchPlayers";

const usage = `npm run -s bench:server -- [--matches N] [--players N] [--seconds N]

Lets players over real sockets play against one server process, and tells how late their
turns came. The players' own processes take part of the machine.`;

await runProgram(async () => {
  const { values } = readArguments({
    options: {
      matches: { type: "string", default: "100" },
      players: { type: "string", default: "50" },
      seconds: { type: "string", default: "30" },
      help: { type: "boolean" },
    },
  });
  if (values.help) {
    console.log(usage);
    return;
  }
  const matches = readCount("matches", values.matches);
  const players = readCount("players", values.players);
  const seconds = readCount("seconds", values.seconds);

  const folder = mkdtempSync(join(tmpdir(), "quellmark-bench-"));
  // Each player is to have a line of its own, as behind a proxy.
  const server = await startProcess(folder, { PORT: "0", BEHIND_PROXY: "1" });
  try {
    const before = usageOf(server);
    const helpers = Math.min(matches, Math.max(1, Math.floor(availableParallelism() / 2)));
    const reports = await Promise.all(
      Array.from({ length: helpers }, (_, helper) => {
        const share = Math.floor((matches + helper) / helpers);
        return play({ origin: server.origin, helper, matches: share, players, seconds });
      }),
    );
    const after = usageOf(server);
    const lateMs = reports.flatMap((report) => report.lateMs);
    const { mean, p99, p999 } = distribution(lateMs);
    const rows = [
      ["players", `${matches * players} in ${matches} matches`],
      ["turns received", `${lateMs.length}`],
      ["late on average", `${mean.toFixed(1)} ms`],
      ["99 of 100 under", `${p99.toFixed(1)} ms`],
      ["999 of 1000 under", `${p999.toFixed(1)} ms`],
      ["sockets dropped", `${sum(reports.map(({ dropped }) => dropped))}`],
      ["server's processor time", `${(after.seconds - before.seconds).toFixed(0)} s`],
      ["memory for a player", `${((after.kb - before.kb) / matches / players).toFixed(0)} kB`],
    ];
    console.log(table(rows, [0]).join("\n"));
  } finally {
    await kill(server);
    rmSync(folder, { recursive: true });
  }
});

async function play(task: BenchTask): Promise<BenchReport> {
  const program = fileURLToPath(new URL("./benchPlayers.ts", import.meta.url));
  const helper = fork(program, { execArgv: ["--import", "tsx"] });
  helper.send(task);
  const [report] = await once(helper, "message");
  return report as BenchReport;
}

function usageOf({ process: { pid } }: ServerProcess): { kb: number; seconds: number } {
  const text = execFileSync("ps", ["-o", "rss=,time=", "-p", String(pid)], { encoding: "utf8" });
  const [kb, time] = text.trim().split(/\s+/);
  const seconds = time.split(/[-:]/).reduce((total, part) => total * 60 + Number(part), 0);
  return { kb: Number(kb), seconds };
}
