/*
 * Fetches a game's record by its encoded id and checks it against the schema, with false as the
 * result of a failed request or check.
 */
import { type GameRecord, GameRecordSchema } from "../../../protocol/match/gameRecordSchema";
import { apiFetch } from "../http/apiFetch";
import { askOrFalse, pageWording } from "./ask";

/** Loads the record of a finished game. */
export function fetchGameById(gameId: string): Promise<GameRecord | false> {
  return askOrFalse(
    "fetchGameById",
    GameRecordSchema,
    () => apiFetch(`/game/${encodeURIComponent(gameId)}`),
    pageWording,
  );
}
