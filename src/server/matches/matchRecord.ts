import { buildGameRecord } from "../../protocol/match/gameRecord";
import type { GameStartInfo } from "../../protocol/match/gameStart";
import type { Turn } from "../../protocol/match/intents";
import { clanTagOf } from "../../protocol/names/clanTag";
import type { ArchivedMatch } from "../archive/packedRecord";
import type { Outcome } from "../replay/replayMatch";

/** The record of a match without the turns, which `packRecord` adds. */
export function matchRecord(
  startInfo: GameStartInfo,
  startedAt: number,
  turns: number,
  outcome: Outcome | undefined,
): ArchivedMatch {
  const { players, ...info } = startInfo;
  // A replay can decide a match some turns after the last player has left.
  const end = Math.max(turns, (outcome?.gameEndTick ?? 0) + 1);
  return buildGameRecord({
    ...info,
    players: players.map(({ clientID, username, cosmetics }) => ({
      clientID,
      username,
      clanTag: clanTagOf(username),
      cosmetics,
      stats: outcome?.allPlayersStats[clientID],
    })),
    start: startedAt,
    end: Date.now(),
    winner: outcome?.winner,
    turns: new Array<Turn>(end),
  });
}
