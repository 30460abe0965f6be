import { Worker } from "node:worker_threads";

/** Reads the sources as they are when a thread starts. */
const sources = new URL("./thread.mjs", import.meta.url);

let program: Promise<URL | string> = Promise.resolve(sources);

/** What runs in the threads: a file, or a text. */
export function threadProgram(): Promise<URL | string> {
  return program;
}

/** Holds on to the sources of this moment, whatever becomes of the files of a running server. */
export function holdThreadProgram(): void {
  program = new Promise<string>((resolve, reject) => {
    const bundler = new Worker(new URL("./bundle.mjs", import.meta.url));
    bundler.on("message", resolve).on("error", reject);
    // A server that ends meanwhile does not wait for it.
    bundler.unref();
  }).catch(() => sources);
}
