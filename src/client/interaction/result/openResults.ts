import { buildGameRecord } from "../../../protocol/match/gameRecord";
import type { GameRecord } from "../../../protocol/match/gameRecordSchema";
import type { WinUpdate } from "../../../protocol/match/gameUpdates";
import { clanTagOf } from "../../../protocol/names/clanTag";
import { findElement } from "../../foundation/page/findElement";
import type { GameView } from "../../session/view/GameView";

const tickMs = 100;

/** The results in this page's data. The archive has the match only after all players have left. */
export function recordOfResults(win: WinUpdate, game: GameView): GameRecord {
  const players = game.players().flatMap((player) => {
    const clientID = player.clientID();
    if (clientID === null) return [];
    const username = player.name();
    // Without `conquests`, the ranking would omit a player who has built and conquered nothing.
    const stats = {
      ...(player.hasSpawned() && { conquests: [] }),
      ...win.allPlayersStats[clientID],
    };
    const { cosmetics } = player;
    return [{ clientID, username, clanTag: clanTagOf(username), cosmetics, stats }];
  });
  return buildGameRecord({
    gameID: game.gameID(),
    config: game.config().gameConfig(),
    players,
    start: 0,
    end: (win.gameEndTick ?? game.ticks()) * tickMs,
    winner: win.winner,
    turns: [],
  });
}

export async function openResults(results: GameRecord): Promise<void> {
  await import("../../lobby/results/GameInfoModal");
  const modal = findElement("game-info-modal");
  await modal?.updateComplete;
  modal?.showRecord(results);
  modal?.open();
}
