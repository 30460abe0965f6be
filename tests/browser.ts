import { existsSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { type Browser, chromium, type Page, type Route } from "playwright-core";
import { afterAll, beforeAll, describe, inject } from "vitest";
import { findProgram, programs } from "./programs";

const site = "http://localhost";

/** Where a server finds the built page, and all that it loads. */
export const siteFolders = (): string[] => [
  inject("builtPages"),
  fileURLToPath(new URL("../public", import.meta.url)),
];

/** The system's browser, or the one that CHROMIUM_PATH names. */
export const browserPath = process.env.CHROMIUM_PATH || findProgram(programs.chromium);

type Size = { width: number; height: number };

/** Ways to the built page, in a browser that has never seen it. */
export interface Pages {
  openPage(fragment: string, size?: Size): Promise<Page>;
  /** Still empty, for a test that prepares it and then goes to the address "". */
  newPage(size?: Size): Promise<Page>;
}

/**
 * Tests of one page in a real browser. No server stands behind it: a test answers
 * for the services with `page.route`.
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
