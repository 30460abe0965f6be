import { existsSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { type Browser, chromium, type Page, type Route } from "playwright-core";
import { afterAll, beforeAll, describe, inject } from "vitest";
import { findProgram, programs } from "./programs";

const site = "http://localhost";

/** The folders with the built pages and with the files that these pages load. */
export const siteFolders = (): string[] => [
  inject("builtPages"),
  fileURLToPath(new URL("../public", import.meta.url)),
];

/** The path of Chromium. The variable CHROMIUM_PATH overrides the installed one. */
export const browserPath = process.env.CHROMIUM_PATH || findProgram(programs.chromium);

type Size = { width: number; height: number };

/** Opens the page under test, each time without cookies or stored data. */
export interface Pages {
  openPage(fragment: string, size?: Size): Promise<Page>;
  /** An empty tab. The test can prepare it, and then loads the page with `goto("")`. */
  newPage(size?: Size): Promise<Page>;
}

/**
 * Defines tests of one page in a real browser. There is no server: a test answers the
 * page's requests with `page.route`.
 */
export function describeInBrowser(
  name: string,
  pageFile: string,
  defineTests: (pages: Pages) => void,
): void {
  if (!browserPath) {
    const none = () => Promise.reject();
    describe.skip(name, () => defineTests({ openPage: none, newPage: none }));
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

    const newPage = async (size = { width: 1440, height: 900 }) => {
      const page = await browser.newPage({
        baseURL: `${site}/${pageFile}`,
        viewport: size,
        reducedMotion: "reduce",
      });
      await page.context().route(`${site}/**`, answer);
      return page;
    };
    const openPage = async (fragment: string, size?: Size) => {
      const page = await newPage(size);
      await page.goto(fragment);
      return page;
    };
    defineTests({ openPage, newPage });
  });
}
