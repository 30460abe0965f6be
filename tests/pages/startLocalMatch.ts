import type { Page } from "playwright-core";
import type { JoinLobbyDetail } from "../../src/client/session/JoinLobbyDetail";
import { GameMapType } from "../../src/protocol/maps";
import type { GameConfig } from "../../src/protocol/match/gameConfig";
import type { GameStartInfo } from "../../src/protocol/match/gameStart";
import { testGameConfig } from "../../src/simulation/testing/testConfig";

/** Starts a match without a server on the game's page. The player is "client01". */
export async function startLocalMatch(page: Page, config: Partial<GameConfig> = {}): Promise<void> {
  await page.waitForFunction(() => globalThis.__APP_BOOTSTRAP_COMPLETE__);
  await requestLocalMatch(page, "local001", config);
  await page.locator("body.in-game > canvas").waitFor();
}

/** Requests such a match, but does not wait for its start. */
export function requestLocalMatch(
  page: Page,
  gameID: string,
  config: Partial<GameConfig> = {},
): Promise<void> {
  return page.evaluate(
    (detail) => void document.dispatchEvent(new CustomEvent("join-lobby", { detail })),
    localMatch(gameID, config),
  );
}

/** The detail of the event "join-lobby" that starts this match. */
export function localMatch(gameID: string, config: Partial<GameConfig>): JoinLobbyDetail {
  const gameStartInfo: GameStartInfo = {
    gameID,
    lobbyCreatedAt: 0,
    config: testGameConfig({
      gameMap: GameMapType.World,
      nations: "default",
      bots: 400,
      ...config,
    }),
    players: [{ clientID: "client01", username: "Alice" }],
  };
  return { gameID, source: "singleplayer", gameStartInfo };
}
