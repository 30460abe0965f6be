import { Occupied } from "../../src/server/data/Occupied";
import { readSettings, type Settings } from "../../src/server/settings";
import { type RunningServer, type ServerOptions, startServer } from "../../src/server/startServer";
import { InputError } from "../commandLine";
import { MapsOnDemand } from "./MapsOnDemand";

/** A server that takes longer to end is cut short. The next one goes on as after a crash. */
const maxStopMs = 10_000;

/** Starts a server that makes its maps on demand, and ends when the terminal says so. */
export async function runServer(
  settings: Settings,
  serverOptions?: ServerOptions,
): Promise<RunningServer> {
  const maps = new MapsOnDemand();
  const server = await startServer(settings, {
    prepareMap: (directory, file) => maps.prepare(directory, file),
    ...serverOptions,
  }).catch((error: unknown) => {
    throw error instanceof Occupied ? new InputError(error.message) : error;
  });

  let isStopping = false;
  const stop = () => {
    // A terminal tells every process, and npm tells them again.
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
