import { basename, join } from "node:path";
import { build } from "vite";

/** Bundles a program and all its imports into one script. Returns the script's path. */
export async function bundleProgram(entry: string, folder: string): Promise<string> {
  const name = basename(entry, ".ts");
  await build({
    configFile: false,
    logLevel: "error",
    build: {
      outDir: folder,
      emptyOutDir: false,
      copyPublicDir: false,
      minify: false,
      target: "es2022",
      rolldownOptions: { input: entry, output: { format: "iife", entryFileNames: `${name}.js` } },
    },
  });
  return join(folder, `${name}.js`);
}
