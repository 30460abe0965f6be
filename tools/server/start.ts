import { Occupied } from "../../src/server/data/Occupied";
import { readSettings, type Settings } from "../../src/server/settings";
import { startServer } from "../../src/server/startServer";
import { InputError, runProgram } from "../commandLine";
import { buildPage } from "./buildPage";
import { checkoutCommit } from "./checkoutCommit";
import { MapsOnDemand } from "./MapsOnDemand";

/** A server that takes longer to end is cut short. The next one goes on as after a crash. */
const longestStopMs = 10_000;

await runProgram(async () => {
  const settings = settingsHere();
  buildPage();
  const maps = new MapsOnDemand();
  const server = await startServer(settings, {
    prepareMap: (directory, file) => maps.prepare(directory, file),
  }).catch((error: unknown) => {
    throw error instanceof Occupied ? new InputError(error.message) : error;
  });
  server.backend.log.info("server listens", {
    host: settings.host ?? "every address",
    port: server.port,
    environment: settings.gameEnv,
    because: settings.gameEnvReason,
    commit: settings.gitCommit,
  });
  console.log(`Quellmark runs at ${settings.apiBase || `http://localhost:${server.port}`}`);

  let isStopping = false;
  const stop = () => {
    // A terminal tells every process, and npm tells them again.
    if (isStopping) return;
    isStopping = true;
    setTimeout(() => process.exit(1), longestStopMs).unref();
    void server.close().then(() => process.exit());
  };
  for (const signal of ["SIGINT", "SIGTERM"] as const) process.on(signal, stop);
});
// What a failed start leaves running must not keep the workers from the next one.
if (process.exitCode) process.exit();

function settingsHere(): Settings {
  const GIT_COMMIT = process.env.GIT_COMMIT || checkoutCommit();
  try {
    return readSettings({ ...process.env, GIT_COMMIT });
  } catch (error) {
    throw error instanceof Error ? new InputError(error.message) : error;
  }
}
