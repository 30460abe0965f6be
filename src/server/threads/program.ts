import { Worker } from "node:worker_threads";

/** Loads the source files each time a thread starts. */
const sources = new URL("./thread.mjs", import.meta.url);

let program: Promise<URL | string> = Promise.resolve(sources);

/** The program of all threads: the URL of a file, or JavaScript code. */
export function threadProgram(): Promise<URL | string> {
  return program;
}

/** Bundles the current source files, so that an update of them does not affect a running server. */
export function bundleThreadProgram(): void {
  program = new Promise<string>((resolve, reject) => {
    const bundler = new Worker(new URL("./bundle.mjs", import.meta.url));
    bundler.on("message", resolve).on("error", reject);
    // The bundler must not keep the server from ending.
    bundler.unref();
  }).catch(() => sources);
}
