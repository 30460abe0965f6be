import { existsSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { type Browser, chromium, type Page, type Route } from "playwright-core";
import { afterAll, beforeAll, describe, inject } from "vitest";
import { findProgram } from "./programs";

const site = "http://localhost";

/** Where a server finds the built page, and all that it loads. */
export const siteFolders = (): string[] => [
  inject("builtPages"),
  fileURLToPath(new URL("../public", import.meta.url)),
];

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
    let browser: Browser;

    beforeAll(async () => {
      browser = await chromium.launch({ executablePath: browserPath });
    });

    afterAll(() => browser?.close());

    const answer = (route: Route) => {
      const path = decodeURIComponent(new URL(route.request().url()).pathname);
      const found = siteFolders()
        .map((folder) => join(folder, path))
        .find((place) => existsSync(place));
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
