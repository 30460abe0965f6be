/*
 * Opens the pages of the built site in a window the size of a phone and collects the texts that do
 * not fit, for all languages at once. To avoid a visit per language, the language files are merged
 * into one worst-case table, which the browser receives in place of the German file. The test runs
 * twice because the longest text strains the total room, while the longest single word strains
 * narrow columns. The cookie, the stored language and the replaced file must be in place before
 * the site is opened.
 */
import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { type Browser, chromium } from "playwright-core";
import { afterAll, beforeAll, describe, expect, test } from "vitest";
import { pages } from "../../src/client/app/pages";
import { TestPlayer } from "../../src/server/testing/TestPlayer";
import { browserPath } from "../browser";
import { openBuiltServer } from "./openBuiltSite";

interface Table {
  [key: string]: string | Table;
}

const folder = join(import.meta.dirname, "../../public/lang");
const tables: Table[] = readdirSync(folder)
  .filter((name) => name !== "metadata.json")
  .map((name) => JSON.parse(readFileSync(join(folder, name), "utf8")));

type Measure = (text: string) => number;

/** Merges all languages into one table, with the longest translation of each text. */
function mergeTables(candidates: Table[], measure: Measure): Table {
  // Collects the keys of all tables, so a text that only some languages have is still tested.
  const keys = new Set(candidates.flatMap((table) => Object.keys(table)));
  return Object.fromEntries(
    [...keys].map((key) => {
      // A language without this key contributes an empty table, which the string filter drops and
      // which adds no keys to the recursive call.
      const found = candidates.map((table) => table[key] ?? {});
      const texts = found.filter((value) => typeof value === "string");
      // The sort is stable, so of two equally long texts the one from the earlier file wins.
      if (texts.length > 0) return [key, texts.sort((a, b) => measure(b) - measure(a))[0]!];
      return [key, mergeTables(found as Table[], measure)];
    }),
  );
}

/**
 * Placeholders and combining marks do not count as length: "{n} coins" measures 6, for the space
 * and "coins".
 */
const shownPart = (text: string) => text.replace(/\{[^{}]*\}|\p{Mark}/gu, "");
const textLength: Measure = (text) => shownPart(text).length;
/**
 * Splits where a line may break, so "Spiel-Modus wählen" gives 5, 5 and 6, and measures 6.
 */
const wordLength: Measure = (text) =>
  Math.max(
    ...shownPart(text)
      .split(/[\s\u00AD-]/)
      .map(textLength),
  );

/** Runs in the page. Finds texts that are cut off or wider than their button, and broken words. */
function findMisfits(): string[] {
  // Playwright sends only the source of this function to the browser, so it must not use constants
  // or helpers of this module.
  const misfits: string[] = [];
  const range = document.createRange();
  const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const text = texts.currentNode as Text;
    const element = text.parentElement;
    // Texts for screen readers only are one pixel wide.
    if (!text.data.trim() || !element?.checkVisibility() || element.clientWidth === 1) continue;
    range.selectNodeContents(text);
    // The range measures the text itself, whose edges can lie beyond the box of its element.
    const { left, right } = range.getBoundingClientRect();
    const button = element.closest("button")?.getBoundingClientRect();
    // Overflow counts only where it is hidden, since visible overflow can still be read. The
    // margins absorb small differences: in a box 100 pixels wide, a content width of 101 passes
    // and 102 is reported.
    const isCut =
      getComputedStyle(element).overflowX === "hidden" &&
      (element.scrollWidth > element.clientWidth + 1 ||
        element.scrollHeight > element.clientHeight + 8);
    const sticksOut = button && (left < button.left - 1 || right > button.right + 1);
    if (isCut || sticksOut) misfits.push(text.data);

    for (const { 0: word, index } of text.data.matchAll(/[\p{Alphabetic}\p{Mark}\p{N}\u00AD]+/gu)) {
      // Chinese and Japanese words may break anywhere, and other words at soft hyphens.
      if (/[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\u00AD]/u.test(word)) continue;
      // Narrows the shared range to one word. The next text node resets it with
      // selectNodeContents.
      range.setStart(text, index);
      range.setEnd(text, index + word.length);
      // A word that wraps has a rectangle on each of its lines, so more than one distinct top
      // means that it was broken. Rectangles without width are dropped because they could pass for
      // another line.
      const parts = [...range.getClientRects()].filter(({ width }) => width > 0);
      if (new Set(parts.map(({ top }) => Math.round(top))).size > 1) misfits.push(word);
    }
  }
  return misfits;
}

/** These pages are empty without an opponent. */
const pagesWithOpponent = ["page-matchmaking", "page-duel-challenge-start"];

describe.skipIf(!browserPath)("the screen of a phone", () => {
  let browser: Browser;
  beforeAll(async () => {
    browser = await chromium.launch({ executablePath: browserPath ?? undefined });
  });
  afterAll(() => browser?.close());

  test.each([
    ["texts", textLength],
    ["words", wordLength],
  ])("has room for the longest %s of all languages", async (_, measure) => {
    const server = await openBuiltServer();
    const player = new TestPlayer(server, "+989121234567");
    // Splitting "session=abc; Path=/" at "=" and ";" puts the name and the value first.
    const [name = "", value = ""] = (await player.signIn()).cookie?.split(/[=;]/) ?? [];
    const { publicId } = (await player.ask("/users/@me")).body.player;

    const viewport = { width: 390, height: 844 };
    const page = await browser.newPage({ viewport, reducedMotion: "reduce" });
    await page.context().addCookies([{ name, value, url: server.origin }]);
    // Init scripts run before the scripts of the page, so the language is already stored when they
    // start.
    await page.addInitScript(() => localStorage.setItem("lang", "de"));
    const table = mergeTables(tables, measure);
    await page.route("**/lang/de.json", (route) => route.fulfill({ json: table }));
    await page.goto(server.origin);
    await page.waitForFunction(() => globalThis.__APP_BOOTSTRAP_COMPLETE__);

    const misfits: string[] = [];
    const checkPage = async (id: string) => {
      const found = await page.evaluate(findMisfits);
      misfits.push(...found.map((text) => `${text} on ${id}`));
    };
    for (const { id } of Object.values(pages)) {
      if (!id || pagesWithOpponent.includes(id)) continue;
      if (id === "page-profile") {
        // The function runs in the browser and cannot see publicId, so the finished hash is passed
        // as an argument.
        await page.evaluate((hash) => location.assign(hash), `#profile/${publicId}`);
      } else {
        await page.evaluate((pageId) => window.showPage?.(pageId), id);
      }
      await page.locator(`#${id}`).getByRole("heading").first().waitFor();
      // Texts that are still loading would escape the check. Without a spinner this wait ends at
      // once.
      await page.locator(`#${id} .animate-spin`).first().waitFor({ state: "detached" });
      await checkPage(id);
    }
    await page.evaluate(() => window.showPage?.("page-play"));
    await checkPage("page-play");
    // Comparing the whole list makes one failure show the misfits of all visited pages.
    expect(misfits).toEqual([]);
  });
});
