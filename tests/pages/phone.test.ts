/*
 * Plays a single-player match on an emulated phone, from the home page to the exit, using touch
 * only. No language is chosen, so the page has to show Persian by itself, and most buttons are
 * found by their names in the Persian language file. Places on the map are fixed points on the
 * screen, which only work with the viewport set here. Between touches, the test waits for visible
 * signs that the game has reached the next state.
 */
import { type Browser, type BrowserContextOptions, chromium, type Page } from "playwright-core";
import { afterAll, beforeAll, describe, expect, test } from "vitest";
import texts from "../../public/lang/fa.json";
import { browserPath } from "../browser";
import { openBuiltSite } from "./openBuiltSite";
import { MAX_WAIT_MS } from "./Player";

const phone: BrowserContextOptions = {
  viewport: { width: 390, height: 844 },
  isMobile: true,
  hasTouch: true,
  reducedMotion: "reduce",
  userAgent:
    "Mozilla/5.0 (Linux; Android 14; Mobile) AppleWebKit/537.36 Chrome/130.0.0.0 Mobile Safari/537.36",
};

/** The middle of the screen, where the player starts. */
const home = { x: 195, y: 422 };
/**
 * Lies 15 pixels right of the start and 33 below it, close enough to be free land when the match
 * begins. The next place is 55 right and 68 below, and is used once the land has been taken.
 */
const nearby = { x: 210, y: 455 };
const neighbour = { x: 250, y: 490 };

describe.skipIf(!browserPath)("on a phone", () => {
  let browser: Browser;
  beforeAll(async () => {
    browser = await chromium.launch({ executablePath: browserPath ?? undefined });
  });
  afterAll(() => browser?.close());

  test("a player can play a whole match by touch and in Persian", async () => {
    const page = await (await browser.newContext(phone)).newPage();
    page.setDefaultTimeout(MAX_WAIT_MS);
    // Without a listener, Playwright dismisses dialogs, which would answer a question with no.
    page.on("dialog", (question) => void question.accept());
    // Takes the last match, since several buttons can have the same name. The exact match keeps
    // out buttons whose longer name merely contains it.
    const press = (name: string) => page.getByRole("button", { name, exact: true }).last().tap();
    await page.goto(await openBuiltSite());

    // Before a new player's first match with others, the page offers the tutorial.
    await press(texts.home_rail.go_to_card.replace("{n}", "۲"));
    await press(texts.main.play);
    await press(texts.home_rail.private_create);
    await press(texts.tutorial.skip);
    await page.waitForURL(/\/game\//);
    await press(texts.common.back);

    await press(texts.home_rail.go_to_card.replace("{n}", "۱"));
    await press(texts.main.play);
    await page.getByRole("tab", { name: texts.map.all }).tap();
    await press(texts.map.thebox);
    const { compact_map, infinite_gold, instant_build, start } = texts.single_modal;
    // The order matters: start comes last, after the options have been chosen.
    for (const choice of [compact_map, infinite_gold, instant_build, start]) await press(choice);

    await page.getByText("برای انتخاب محل شروع").waitFor();
    await page.touchscreen.tap(home.x, home.y);
    await page.locator("control-panel").getByRole("slider").waitFor();
    const city = page.getByRole("button", { name: texts.unit_type.city, exact: true });
    await page.getByRole("button", { name: texts.leaderboard.hide, exact: true }).waitFor();
    await hold(page, nearby);
    // Remembers the place before the attack starts, to compare it once the attack is listed.
    const placeOfCity = await city.boundingBox();
    await page.locator(".radial-menu .center").tap();
    await page.locator("attacks-display").getByText(texts.help_modal.ui_wilderness).waitFor();

    // The build buttons must not move under the player's thumb when the list of attacks grows.
    expect(await city.boundingBox()).toEqual(placeOfCity);
    // Chooses the building first. The tap on the map then places it on the player's own land.
    await city.tap();
    await page.touchscreen.tap(home.x, home.y);
    await page.locator("player-info-overlay").getByText("1", { exact: true }).waitFor();
    await press(texts.common.cancel);

    // At the highest speed, the match runs until all land has an owner.
    await press(texts.replay_panel.game_speed);
    await press(texts.replay_panel.fastest_game_speed);
    // Waits for a clock between 00:30 and 00:59, which gives the other players time to spread to
    // the place held next.
    await page
      .locator("game-right-sidebar")
      .getByText(/00:[3-5]/)
      .waitFor();
    await hold(page, neighbour);
    await page.locator('.radial-menu [data-item="info"]').tap();
    await press(texts.player_panel.emotes);
    await press("👋");
    await page.locator("events-display").getByText("👋").waitFor();

    await press(texts.help_modal.option_pause);
    await page.getByText(texts.heads_up_message.singleplayer_game_paused).waitFor();
    await press(texts.help_modal.option_exit);
    await page.getByRole("button", { name: texts.main.play, exact: true }).waitFor();
  });
});

/** Keeps a finger on the map until the radial menu opens. */
async function hold(page: Page, place: { x: number; y: number }): Promise<void> {
  // Playwright's touchscreen only offers a short tap, so the finger is put down and lifted through
  // the DevTools protocol, which needs Chromium.
  const devtools = await page.context().newCDPSession(page);
  await devtools.send("Input.dispatchTouchEvent", { type: "touchStart", touchPoints: [place] });
  await page.waitForTimeout(500);
  // The empty list means that no finger is left on the screen.
  await devtools.send("Input.dispatchTouchEvent", { type: "touchEnd", touchPoints: [] });
  await page.locator(".radial-menu").waitFor();
}
