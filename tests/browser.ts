import { accessSync, constants } from "node:fs";
import { delimiter, join } from "node:path";
import { fileURLToPath } from "node:url";
import { type Browser, chromium, type Page } from "playwright-core";
import { createServer, type ViteDevServer } from "vite";
import { afterAll, beforeAll, describe } from "vitest";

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

/** Opens pages of the client, as its developers see them, in a real browser. */
export type OpenPage = (address: string, size?: { width: number; height: number }) => Promise<Page>;

/** Tests that need a browser. Without one they are skipped, except where nobody would notice. */
export function describeInBrowser(name: string, defineTests: (openPage: OpenPage) => void): void {
  if (!browserPath) {
    const advice = "Browser tests need Chromium: install it, or name its file in CHROMIUM_PATH.";
    if (process.env.CI === "true") throw new Error(advice);
    describe.skip(`${name}. ${advice}`, () => defineTests(() => Promise.reject()));
    return;
  }

  describe(name, () => {
    let server: ViteDevServer;
    let browser: Browser;

    beforeAll(async () => {
      server = await createServer({
        root: fileURLToPath(new URL("..", import.meta.url)),
        cacheDir: "node_modules/.vite-tests",
        logLevel: "error",
        server: { host: "127.0.0.1", port: 0, hmr: false, watch: null },
      });
      await server.listen();
      browser = await chromium.launch({ executablePath: browserPath });
    });

    afterAll(async () => {
      await browser?.close();
      await server?.close();
    });

    defineTests(async (address, size = { width: 1440, height: 900 }) => {
      const page = await browser.newPage({ viewport: size });
      await page.goto(new URL(address, server.resolvedUrls!.local[0]).href);
      return page;
    });
  });
}
