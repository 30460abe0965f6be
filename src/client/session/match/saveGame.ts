import { buildGameRecord } from "../../../protocol/match/gameRecord";
import type { GameStartInfo } from "../../../protocol/match/gameStart";
import type { WinUpdate } from "../../../protocol/match/gameUpdates";
import { reloadUserMe } from "../../api/services/userMe";
import { getPersistentId } from "../../api/session/persistentId";
import { gameStartTime, recordGameEnd } from "../stores/gameRecords";

/** The services need a moment to add the result to the account. */
const accountUpdateMs = 2500;

/** Stores the player's result on this device, and then loads the updated account. */
export function saveGame(
  { winner, allPlayersStats }: WinUpdate,
  { gameID, config, lobbyCreatedAt }: GameStartInfo,
  { clientID, username }: { clientID: string; username: string },
): void {
  const end = Date.now();
  const persistentID = getPersistentId();
  const record = buildGameRecord({
    gameID,
    config,
    players: [{ persistentID, username, clientID, stats: allPlayersStats[clientID] }],
    turns: [],
    start: gameStartTime() ?? end,
    end,
    winner,
    lobbyCreatedAt,
  });
  recordGameEnd(record);
  setTimeout(() => void reloadUserMe(), accountUpdateMs);
}
