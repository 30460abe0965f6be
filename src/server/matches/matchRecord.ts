import type { ClientWinnerMessage } from "../../protocol/connection/clientMessages";
import { buildGameRecord } from "../../protocol/match/gameRecord";
import type { GameRecord } from "../../protocol/match/gameRecordSchema";
import type { GameStartInfo } from "../../protocol/match/gameStart";
import type { Turn } from "../../protocol/match/intents";

export function matchRecord(
  startInfo: GameStartInfo,
  startedAt: number,
  turns: readonly Turn[],
  outcome: ClientWinnerMessage | undefined,
): GameRecord {
  const { players, ...info } = startInfo;
  return buildGameRecord({
    ...info,
    players: players.map(({ clientID, username, cosmetics }) => ({
      clientID,
      username,
      cosmetics,
      stats: outcome?.allPlayersStats[clientID],
    })),
    start: startedAt,
    end: Date.now(),
    winner: outcome?.winner,
    turns,
  });
}
