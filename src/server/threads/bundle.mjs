/*
 * Bundles `thread.ts` and its dependencies into one CommonJS text, without writing a file, and
 * posts the code to the parent thread.
 */
import { fileURLToPath } from "node:url";
import { parentPort } from "node:worker_threads";
import { build } from "vite";

const [{ output }] = [
  await build({
    configFile: false,
    envDir: false,
    publicDir: false,
    logLevel: "error",
    ssr: { noExternal: true },
    build: {
      ssr: fileURLToPath(new URL("./thread.ts", import.meta.url)),
      write: false,
      minify: false,
      rolldownOptions: { output: { format: "cjs" } },
    },
  }),
].flat();
parentPort.postMessage(output[0].code);
