/*
 * Tests in a real browser how the phone app keeps its maps in IndexedDB: the files it loads at the
 * first start, and the zip archive that can replace them. Each test opens a fresh page whose
 * requests are answered by routes, waits for a text that announces the result, and then reads the
 * keys in the database. The archive is an argument of the function that opens the page because the
 * route for zip files serves it, so a test fixes its content before the app starts.
 */
import { zipSync } from "fflate";
import type { Page } from "playwright-core";
import { expect, it } from "vitest";
import { describeInBrowser } from "./browser";

const size = { width: 2, height: 2 };
const manifest = JSON.stringify({ map: size, map4x: size, map16x: size, nations: [] });
/**
 * Four bytes match the 2 by 2 size in the manifest.
 */
const land = new Uint8Array(4);

describeInBrowser("maps for playing offline", "index.html", ({ newPage }) => {
  /** Opens the phone app without any stored map. The maps of the server are tiny. */
  async function openPhone(archive: Uint8Array): Promise<Page> {
    const page = await newPage({ width: 390, height: 844 });
    await page.addInitScript(() => {
      globalThis.__RUNTIME_AUTH_CONFIG__ = { apiBase: "", gameEnv: "dev", appMode: true };
      localStorage.setItem("lang", "en");
      localStorage.setItem("voice_ptt.permissions_prompted.v1", "true");
    });
    await page.route("**/api/**", (route) => route.fulfill({ json: { game_env: "dev" } }));
    await page.route("**/auth/**", (route) => route.fulfill({ status: 401, json: {} }));
    await page.route("**/maps/**", (route) => {
      const path = route.request().url();
      if (path.endsWith(".zip")) return route.fulfill({ body: Buffer.from(archive) });
      return route.fulfill({ body: path.endsWith(".json") ? manifest : Buffer.from(land) });
    });
    await page.goto("");
    return page;
  }

  const storedFiles = (page: Page) =>
    page.evaluate(async () => {
      // Without a version, this opens the database as it is. If the app had not created it yet, an
      // empty one would appear and the transaction below would throw, so call this only after the
      // app has announced its maps.
      const open = indexedDB.open("quellmark-maps-v1");
      await new Promise((resolve) => (open.onsuccess = resolve));
      const keys = open.result.transaction("blobs").objectStore("blobs").getAllKeys();
      await new Promise((resolve) => (keys.onsuccess = resolve));
      // A connection left open would block the app from upgrading or deleting the database.
      open.result.close();
      return keys.result.filter((key) => key !== "__meta__");
    });

  async function installArchive(page: Page): Promise<void> {
    await page.evaluate(() => window.showPage?.("page-settings"));
    // The listener must exist before the click, because Playwright dismisses a dialog that nobody
    // listens for.
    page.once("dialog", (question) => question.accept());
    await page.getByRole("button", { name: "Download all maps (zip)" }).click();
  }

  it("are loaded at the first start, and replaced by those of the archive with all maps", async () => {
    // Two of these five files must survive: the one with a plain path, and the one with a
    // backslash, which is stored with a slash. The thumbnail, the path with an extra folder in
    // front and the empty file are left out.
    const page = await openPhone(
      zipSync({
        "world/map.bin": land,
        "moon\\manifest.json": new TextEncoder().encode(manifest),
        "moon/thumbnail.webp": land,
        "maps/moon/map.bin": land,
        "moon/map.bin": new Uint8Array(),
      }),
    );
    await page.getByRole("status").getByText("Maps ready").waitFor();
    expect(await storedFiles(page)).toHaveLength(57 * 3);
    expect(await page.evaluate(() => localStorage.getItem("quellmark.essentialMapPack"))).toBe(
      "essential-v3",
    );

    await installArchive(page);
    await page.getByText("All maps installed").waitFor();
    expect(await storedFiles(page)).toEqual(["moon/manifest.json", "world/map.bin"]);
    await page.close();
  });

  it("stay stored when the archive is damaged", async () => {
    // A zip file ends with its directory, so the first 60 bytes lack the part that a reader needs
    // to find the files.
    const page = await openPhone(zipSync({ "world/map.bin": land }).subarray(0, 60));
    await page.getByRole("status").getByText("Maps ready").waitFor();
    await installArchive(page);
    await page.getByText("Full map pack failed").waitFor();
    // The same 171 files as after the first start, so the failed archive has replaced none of
    // them.
    expect(await storedFiles(page)).toHaveLength(57 * 3);
    await page.close();
  });
});
