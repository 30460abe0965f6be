import type { Page } from "playwright-core";
import { newMatch } from "../../match/options";

/** A match on the World map with 400 bots, in which the player survives for long. */
const match = newMatch({
  map: "World",
  bots: "400",
  difficulty: "Easy",
  "game-id": "picture4",
});

/** Starts a match without a server. The page loads the same files for each. */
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

/** Plays at full speed up to this minute, then at normal speed. */
export async function playFastTo(page: Page, minute: number): Promise<void> {
  // Opens the panel with the speeds.
  await page.locator("game-right-sidebar button").first().click();
  const speeds = page.locator("replay-panel button");
  await speeds.last().click();
  await waitForMinute(page, minute);
  await speeds.nth(1).click();
}

/** Reads the match's clock on the page. */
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

/** Leaves the match without reloading the page. */
export async function leaveMatch(page: Page): Promise<void> {
  await page.evaluate(() => void document.dispatchEvent(new CustomEvent("leave-lobby")));
  await page.locator("body:not(.in-game)").waitFor();
}
