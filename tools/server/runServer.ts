import { resolve } from "node:path";
import SqliteDatabase from "better-sqlite3";
import { UnusableData } from "../../src/server/data/UnusableData";
import { readSettings, type Settings } from "../../src/server/settings";
import { type RunningServer, type ServerOptions, startServer } from "../../src/server/startServer";
import { InputError } from "../commandLine";
import { MapsOnDemand } from "./MapsOnDemand";

/** A server that takes longer to stop is killed. The next one continues as after a crash. */
const maxStopMs = 10_000;

/** SQLite's errors that are no faults of this program. */
const dataFaults = /^SQLITE_(BUSY|CANTOPEN|CORRUPT|FULL|IOERR|NOTADB|READONLY)/;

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
    if (error instanceof UnusableData) throw new InputError(error.message);
    if (error instanceof SqliteDatabase.SqliteError && dataFaults.test(error.code)) {
      throw new InputError(
        `The data in "${resolve(settings.dataFolder)}" cannot be used: ${error.message}. Check if the disk is full, if another program uses the files, if they belong to another user, and if one is damaged.`,
      );
    }
    throw error;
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
