/*
 * Finds the maps whose served files are out of date and rebuilds them in parallel child processes.
 * The processes draw from one shared list, so a slow map does not hold up the others. Faults in
 * single maps are gathered and thrown together at the end, while a process that crashes rejects at
 * once.
 */
import { fork } from "node:child_process";
import { readdirSync, statSync } from "node:fs";
import { availableParallelism, constants, setPriority } from "node:os";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { InputError } from "../commandLine";

export const sourceFolder = fileURLToPath(new URL("../../maps/", import.meta.url));
export const servedFolder = fileURLToPath(new URL("../../public/maps/", import.meta.url));
const programFolder = fileURLToPath(new URL(".", import.meta.url));

export function mapSources(): string[] {
  return readdirSync(sourceFolder, { withFileTypes: true })
    .filter((entry) => entry.isDirectory())
    .map((entry) => entry.name)
    .sort();
}

/**
 * Looks only at the folder's direct entries, by the time of their last change.
 */
function newest(folder: string): number {
  return Math.max(...readdirSync(folder).map((file) => statSync(join(folder, file)).mtimeMs));
}

/**
 * The manifest is the last file that a build writes, so its time stands for the whole build. If it
 * is missing, or not newer than every source and program file, the map is built again.
 */
function isBuilt(directory: string, newestProgram: number): boolean {
  const manifest = statSync(join(servedFolder, directory, "manifest.json"), {
    throwIfNoEntry: false,
  });
  return (
    manifest !== undefined &&
    manifest.mtimeMs > newest(join(sourceFolder, directory)) &&
    manifest.mtimeMs > newestProgram
  );
}

/**
 * Builds the served files of the maps whose source or builder has changed. Returns their
 * directories.
 */
export async function buildMaps(directories = mapSources()): Promise<string[]> {
  // A change to any file next to this one makes all maps count as changed.
  const newestProgram = newest(programFolder);
  const changed = directories.filter((directory) => !isBuilt(directory, newestProgram));
  // A copy, because the workers empty this list while `changed` is still needed as the result.
  const waiting = [...changed];
  const faults: string[] = [];
  // No more processes than maps. With nothing to build, none is started.
  const workers = Math.min(availableParallelism(), waiting.length);
  await Promise.all(Array.from({ length: workers }, () => work(waiting, faults)));
  if (faults.length > 0) {
    throw new InputError(faults.join("\n"));
  }
  return changed;
}

/** Starts a process that builds waiting maps until none is left. */
function work(waiting: string[], faults: string[]): Promise<void> {
  return new Promise((resolve, reject) => {
    const worker = fork(join(programFolder, "buildWorker.ts"), { execArgv: ["--import", "tsx"] });
    // The matches of a running server have priority. Set this early, since later threads inherit
    // it.
    if (worker.pid) setPriority(worker.pid, constants.priority.PRIORITY_LOW);
    const next = () => {
      // `shift` runs in this one process, so no two workers get the same map.
      const directory = waiting.shift();
      if (directory === undefined) {
        // Closing the channel lets the worker end by itself. The promise settles only at its exit.
        worker.disconnect();
      } else {
        worker.send([join(sourceFolder, directory), join(servedFolder, directory)]);
      }
    };
    // Each message means that a map is finished. Its text is empty on success, and after a fault
    // the worker still gets the next map.
    worker.on("message", (fault: string) => {
      if (fault) {
        faults.push(fault);
      }
      next();
    });
    worker.on("error", reject);
    worker.on("exit", (code) => {
      if (code === 0) {
        resolve();
      } else {
        reject(new Error(`A map builder ended with code ${code}`));
      }
    });
    next();
  });
}
