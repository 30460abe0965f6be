/*
 * Builds the game's page with Vite, using the preview program as its script, and hands it to a
 * callback in a fresh browser. No server listens: Playwright catches the page's requests and
 * answers them from the build folder, then from `public`, or with a 404. The browser is closed and
 * the build deleted even if the callback throws.
 */
import { existsSync, rmSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import type { Page, Route } from "playwright-core";
import { build, type Plugin } from "vite";
import { openBrowser } from "./openBrowser";

const root = fileURLToPath(new URL("../..", import.meta.url));
/**
 * Browsers treat localhost as a secure context even without https, and isolation needs one.
 */
const site = "http://localhost";

/** Browsers give an exact clock only to isolated pages. */
const headers = {
  "cross-origin-opener-policy": "same-origin",
  "cross-origin-embedder-policy": "require-corp",
};

/** Loads the program of this folder in place of the game's. */
const replaceProgram: Plugin = {
  name: "other-program",
  transformIndexHtml: {
    order: "pre",
    // Runs before Vite looks for scripts in the page, so the new path is the one that gets
    // bundled.
    handler: (html) => html.replace("/src/client/app/main.ts", "/tools/preview/page.ts"),
  },
};

/** Builds the page, opens it and calls `look`. Needs no server, so that many can run at once. */
export async function withPage(
  viewport: { width: number; height: number },
  look: (page: Page) => Promise<void>,
): Promise<void> {
  // The process ID keeps programs that run at the same time out of each other's builds.
  const outDir = join(root, `node_modules/.cache/preview-${process.pid}`);
  const answer = (route: Route) => {
    const path = decodeURIComponent(new URL(route.request().url()).pathname);
    const places = [outDir, join(root, "public")].map((folder) => join(folder, path));
    const found = places.find((place) => existsSync(place));
    return route.fulfill(found ? { path: found, headers } : { status: 404 });
  };
  try {
    await build({
      root,
      logLevel: "error",
      plugins: [replaceProgram],
      build: { outDir, minify: false },
    });
    const browser = await openBrowser();
    try {
      const page = await browser.newPage({ viewport });
      page.on("pageerror", (error) => console.error(error));
      page.on("console", (message) => {
        if (message.type() === "error" || message.type() === "warning")
          console.error(message.text());
      });
      // Must be in place before `goto`, whose first request already depends on it.
      await page.context().route(`${site}/**`, answer);
      await page.goto(`${site}/index.html`);
      await look(page);
    } finally {
      await browser.close();
    }
  } finally {
    rmSync(outDir, { recursive: true, force: true });
  }
}
