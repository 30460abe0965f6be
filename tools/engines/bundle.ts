import { basename, join } from "node:path";
import { build } from "vite";

/** Puts a program and all that it imports into one script, and answers where that is. */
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
