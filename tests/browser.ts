import { accessSync, constants, existsSync, rmSync } from "node:fs";
import { delimiter, join } from "node:path";
import { fileURLToPath } from "node:url";
import { type Browser, chromium, type Page, type Route } from "playwright-core";
import { build } from "vite";
import { afterAll, beforeAll, describe } from "vitest";

const root = fileURLToPath(new URL("..", import.meta.url));
const site = "http://localhost";

const browserNames = ["chromium", "chromium-browser", "google-chrome", "google-chrome-stable"];
const browserPath = process.env.CHROMIUM_PATH || findOnPath(browserNames);

function findOnPath(names: readonly string[]): string | undefined {
  const folders = (process.env.PATH ?? "").split(delimiter);
  const places = folders.flatMap((folder) => names.map((name) => join(folder, name)));
  return places.find((place) => {
    try {
      accessSync(place, constants.X_OK);
      return true;
    } catch {
      return false;
    }
  });
}

/** Opens the built page in a browser that has never seen it. */
export type OpenPage = (
  fragment: string,
  size?: { width: number; height: number },
) => Promise<Page>;

/**
 * Tests of one page in a real browser. No server stands behind it: a test answers
 * for the services with `page.route`. Without a browser they are skipped, except
 * where nobody would notice.
 */
export function describeInBrowser(
  name: string,
  pageFile: string,
  defineTests: (openPage: OpenPage) => void,
): void {
  if (!browserPath) {
    const advice = "Browser tests need Chromium: install it, or name its file in CHROMIUM_PATH.";
    if (process.env.CI === "true") throw new Error(advice);
    // The runner hides what the console says in a file that does not fail.
    process.stderr.write(`${advice}\n`);
    describe.skip(name, () => defineTests(() => Promise.reject()));
    return;
  }

  describe(name, () => {
    // Of its own, since test files run side by side.
    const outDir = join(root, `node_modules/.cache/browser-test-${process.pid}`);
    let browser: Browser;

    beforeAll(async () => {
      await build({
        root,
        logLevel: "error",
        build: { outDir, copyPublicDir: false, rolldownOptions: { input: join(root, pageFile) } },
      });
      browser = await chromium.launch({ executablePath: browserPath });
    });

    afterAll(async () => {
      await browser?.close();
      rmSync(outDir, { recursive: true, force: true });
    });

    const answer = (route: Route) => {
      const path = decodeURIComponent(new URL(route.request().url()).pathname);
      const file = [outDir, join(root, "public")].map((folder) => join(folder, path));
      const found = file.find((place) => existsSync(place));
      return route.fulfill(found ? { path: found } : { status: 404 });
    };

    defineTests(async (fragment, size = { width: 1440, height: 900 }) => {
      const page = await browser.newPage({ viewport: size, reducedMotion: "reduce" });
      await page.context().route(`${site}/**`, answer);
      await page.goto(`${site}/${pageFile}${fragment}`);
      return page;
    });
  });
}
