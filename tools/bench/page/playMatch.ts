import type { Page } from "playwright-core";
import { newMatch } from "../../match/options";

/** A match on the World map with 400 bots, in which the player lives long. */
const match = newMatch({
  map: "World",
  bots: "400",
  difficulty: "Easy",
  "game-id": "picture4",
});

/** What the page loads is the same for every match on this device. */
export async function startMatch(page: Page): Promise<void> {
  await page.evaluate((detail) => {
    document.dispatchEvent(new CustomEvent("join-lobby", { detail }));
  }, describeJoin());
  // Unlike `waitForSelector`, this hands out no element, which would stay in memory.
  await page.locator("body.in-game > canvas").waitFor();
}

function describeJoin() {
  const players = ["Maren", "Falk", "Ilse", "Jonas", "Runa", "Tove"].map((username, index) => ({
    clientID: `player0${index}`,
    username,
  }));
  return {
    gameID: match.gameID,
    source: "singleplayer" as const,
    gameStartInfo: {
      ...match,
      lobbyCreatedAt: 0,
      players,
      aiControlledClientIDs: players.map(({ clientID }) => clientID),
    },
  };
}

/** As fast as it goes, and then on at its own pace. */
export async function hurryTo(page: Page, minute: number): Promise<void> {
  // The panel of the speeds.
  await page.locator("game-right-sidebar button").first().click();
  const speeds = page.locator("replay-panel button");
  await speeds.last().click();
  await waitForMinute(page, minute);
  await speeds.nth(1).click();
}

/** By the clock of the match. */
async function waitForMinute(page: Page, minute: number): Promise<void> {
  await page.waitForFunction(
    (minute) => {
      const clock = document.querySelector("game-right-sidebar")?.textContent ?? "";
      const [, minutes = 0, seconds = 0] = /(\d+):(\d\d)/.exec(clock) ?? [];
      return Number(minutes) + Number(seconds) / 60 >= minute;
    },
    minute,
    { polling: 200, timeout: 600_000 },
  );
}

/** The page stays, and is ready for another match. */
export async function leaveMatch(page: Page): Promise<void> {
  await page.evaluate(() => void document.dispatchEvent(new CustomEvent("leave-lobby")));
  await page.locator("body:not(.in-game)").waitFor();
}
