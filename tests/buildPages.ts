/*
 * Bundles the pages into a folder under `node_modules/.cache`, provides its path to the tests as
 * `builtPages`, and hands back the function that deletes the folder again.
 */
import { readdirSync, rmSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { build } from "vite";
import type { TestProject } from "vitest/node";

declare module "vitest" {
  interface ProvidedContext {
    /** The folder with all built pages. */
    builtPages: string;
  }
}

const root = fileURLToPath(new URL("..", import.meta.url));

/** Builds the game's page and the pages in `tests/pages/` once, before all test files. */
export default async function buildPages({ provide }: TestProject): Promise<() => void> {
  const testPages = readdirSync(join(root, "tests/pages")).filter((name) => name.endsWith(".html"));
  const pages = ["index.html", "showcase.html", ...testPages.map((name) => `tests/pages/${name}`)];
  // The process id keeps two runs at the same time out of each other's folder.
  const outDir = join(root, `node_modules/.cache/test-pages-${process.pid}`);
  // The folder `public` is not copied, because `siteFolders` lists it separately.
  await build({
    root,
    logLevel: "error",
    build: {
      outDir,
      copyPublicDir: false,
      rolldownOptions: { input: pages.map((page) => join(root, page)) },
    },
  });
  provide("builtPages", outDir);
  return () => rmSync(outDir, { recursive: true, force: true });
}
