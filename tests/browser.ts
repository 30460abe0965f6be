import { existsSync, rmSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { type Browser, chromium, type Page, type Route } from "playwright-core";
import { build } from "vite";
import { afterAll, beforeAll, describe } from "vitest";
import { findProgram } from "./programs";

const root = fileURLToPath(new URL("..", import.meta.url));
const site = "http://localhost";

const chromiumProgram = {
  names: ["chromium", "chromium-browser", "google-chrome", "google-chrome-stable"],
  debianPackage: "chromium",
};

/** The system's browser, or the one that CHROMIUM_PATH names. */
export const browserPath = process.env.CHROMIUM_PATH || findProgram(chromiumProgram);

/** Opens the built page in a browser that has never seen it. */
export type OpenPage = (
  fragment: string,
  size?: { width: number; height: number },
) => Promise<Page>;

/**
 * Tests of one page in a real browser. No server stands behind it: a test answers
 * for the services with `page.route`.
 */
export function describeInBrowser(
  name: string,
  pageFile: string,
  defineTests: (openPage: OpenPage) => void,
): void {
  if (!browserPath) {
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
