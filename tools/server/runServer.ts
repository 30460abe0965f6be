import { AlreadyInUse } from "../../src/server/data/AlreadyInUse";
import { readSettings, type Settings } from "../../src/server/settings";
import { type RunningServer, type ServerOptions, startServer } from "../../src/server/startServer";
import { InputError } from "../commandLine";
import { MapsOnDemand } from "./MapsOnDemand";

/** A server that takes longer to stop is killed. The next one continues as after a crash. */
const maxStopMs = 10_000;

/** Starts a server that builds maps on demand, and stops on a signal from the terminal. */
export async function runServer(
  settings: Settings,
  serverOptions?: ServerOptions,
): Promise<RunningServer> {
  const maps = new MapsOnDemand();
  const server = await startServer(settings, {
    prepareMap: (directory, file) => maps.prepare(directory, file),
    ...serverOptions,
  }).catch((error: unknown) => {
    throw error instanceof AlreadyInUse ? new InputError(error.message) : error;
  });

  let isStopping = false;
  const stop = () => {
    // A terminal sends the signal to every process, and npm sends it again.
    if (isStopping) return;
    isStopping = true;
    setTimeout(() => process.exit(1), maxStopMs).unref();
    void server.close().then(() => process.exit());
  };
  for (const signal of ["SIGINT", "SIGTERM"] as const) process.on(signal, stop);
  return server;
}

export function settingsFrom(env: NodeJS.ProcessEnv): Settings {
  try {
    return readSettings(env);
  } catch (error) {
    throw error instanceof Error ? new InputError(error.message) : error;
  }
}
