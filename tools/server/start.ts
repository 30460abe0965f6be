import { resolve } from "node:path";
import { runProgram } from "../commandLine";
import { buildPage } from "./buildPage";
import { checkoutCommit } from "./checkoutCommit";
import { runServer, settingsFrom } from "./runServer";

// The server goes on when the program that reads its output ends, as in `npm start | head`.
process.stdout.on("error", () => {});

await runProgram(async () => {
  const GIT_COMMIT = process.env.GIT_COMMIT || checkoutCommit();
  const settings = settingsFrom({ ...process.env, GIT_COMMIT });
  await buildPage();
  const server = await runServer(settings);
  server.backend.log.info("server listens", {
    host: settings.host ?? "every address",
    port: server.port,
    behindProxy: settings.isBehindProxy,
    data: resolve(settings.dataFolder),
    database: settings.databaseUrl ? "PostgreSQL" : "SQLite",
    textMessages: settings.textMessageUrl !== undefined,
    environment: settings.gameEnv,
    because: settings.gameEnvReason,
    commit: settings.gitCommit,
  });
  console.log(`Quellmark runs at ${settings.apiBase || `http://localhost:${server.port}`}`);
});
// After a failed start, this process must not stay alive and hold the locks of its workers.
if (process.exitCode) process.exit();
