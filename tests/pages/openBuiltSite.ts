import { rmSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { build } from "vite";
import { afterAll, beforeAll } from "vitest";
import { openTestServer } from "../../src/server/testing/openTestServer";
import { MapsOnDemand } from "../../tools/server/MapsOnDemand";

const root = fileURLToPath(new URL("../..", import.meta.url));
const outDir = join(root, `node_modules/.cache/site-test-${process.pid}`);

/** Builds the page once for all tests of a file. */
export function buildSite(): void {
  beforeAll(async () => {
    const rolldownOptions = { input: join(root, "index.html") };
    await build({
      root,
      logLevel: "error",
      build: { outDir, copyPublicDir: false, rolldownOptions },
    });
  }, 120_000);
  afterAll(() => rmSync(outDir, { recursive: true, force: true }));
}

/** The whole game behind a server of its own. Answers where it is. */
export async function openBuiltSite(): Promise<string> {
  const maps = new MapsOnDemand();
  const { origin } = await openTestServer(
    {},
    { siteFolders: [outDir, join(root, "public")] },
    { prepareMap: (directory, file) => maps.prepare(directory, file) },
  );
  return origin;
}
