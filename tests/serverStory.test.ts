/*
 * Plays one match with an entry fee from lobby to payout, with a real server process and two
 * browser players, and kills the server in between. Page and map are prepared first, then the
 * server starts with a lobby in a temporary folder. Once both players are in the game, a second
 * process takes over the same folder and port. The test passes when the wallets show that the
 * match was finished and paid.
 */
import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { chromium, type Page } from "playwright-core";
import { expect, onTestFinished, test, vi } from "vitest";
import { generateID } from "../src/protocol/generateID";
import { GameMapType } from "../src/protocol/maps";
import { serverConfigForEnv } from "../src/protocol/site/serverConfig";
import { GameType } from "../src/protocol/vocabulary";
import { kill, startProcess } from "../src/server/testing/serverProcess";
import { testGameConfig } from "../src/simulation/testing/testConfig";
import { localMaps } from "../tools/match/localMaps";
import { buildPage } from "../tools/server/buildPage";
import { browserPath } from "./browser";

/** A match without computer players. After one minute, one of the two players wins. */
const config = testGameConfig({
  gameMap: GameMapType.TheBox,
  gameType: GameType.Public,
  autoSpawnUnplacedHumans: true,
  maxTimerValue: 1,
  entryFee: 10,
});

const texts = JSON.parse(readFileSync("public/lang/fa.json", "utf8"));
const MAX_WAIT_MS = 240_000;
/**
 * Repeats the check every half second for as long as it throws. The limit is the same as that of
 * the whole test, so a check that starts late is cut off by the test's own limit.
 */
const eventually = (check: () => Promise<void>) =>
  vi.waitFor(check, { timeout: MAX_WAIT_MS, interval: 500 });

async function balanceOf(page: Page): Promise<number> {
  // Runs inside the page because the player's id lies in that browser's storage. The id is
  // exchanged for a token, and the token opens the wallet.
  return page.evaluate(async () => {
    const persistentId = localStorage.getItem("player_persistent_id");
    const ask = { method: "POST", body: JSON.stringify({ persistentId }) };
    const { jwt } = await (await fetch("/auth/guest/token", ask)).json();
    const headers = { authorization: `Bearer ${jwt}` };
    return (await (await fetch("/wallet/me", { headers })).json()).balance;
  });
}

test.skipIf(!browserPath)(
  "a paid match in two browsers continues after a crash of the server",
  async () => {
    await buildPage();
    await localMaps(config.gameMap);
    const folder = mkdtempSync(join(tmpdir(), "quellmark-"));
    onTestFinished(() => rmSync(folder, { recursive: true }));
    const gameID = generateID();
    const lobby = JSON.stringify({ gameID, publicGameType: "public_3000", config });
    const env = { LOBBY_SECONDS: "1", TURN_MS: "25" };
    let server = await startProcess(folder, { ...env, PORT: "0", TEST_LOBBY: lobby });
    // The function reads `server` when it runs, so after the restart it stops the second process
    // and not the first.
    onTestFinished(() => kill(server));
    const browser = await chromium.launch({ executablePath: browserPath ?? undefined });
    onTestFinished(() => browser.close());

    const worker = serverConfigForEnv("dev").workerPath(gameID);
    const pages: Page[] = [];
    for (let i = 0; i < 2; i++) {
      // Separate contexts share no storage, so the server sees two different players.
      const page = await (await browser.newContext()).newPage();
      await page.goto(`${server.origin}/${worker}/game/${gameID}`);
      await page.getByRole("button", { name: texts.tutorial.skip }).click();
      pages.push(page);
    }
    const inGame = (page: Page) => page.evaluate(() => document.body.classList.contains("in-game"));
    for (const page of pages) await eventually(async () => expect(await inGame(page)).toBe(true));
    await kill(server);
    // The open pages know the old address, so the port must stay the same. The lobby is not passed
    // again: the new process has to go on from the folder.
    server = await startProcess(folder, { ...env, PORT: new URL(server.origin).port });

    await eventually(async () => {
      const balances = await Promise.all(pages.map(balanceOf));
      // Without a comparison function `sort` compares numbers as text, and "110" comes before
      // "90". The difference of 20 equals the two entry fees of 10.
      expect(balances.sort()).toEqual([110, 90]);
    });
  },
  MAX_WAIT_MS,
);
