import { type GameRecord, GameRecordSchema } from "../../../protocol/match/gameRecordSchema";
import { apiFetch } from "../http/apiFetch";
import { askOrFalse, pageWording } from "./ask";

/** A finished game, to be looked at or played again. */
export function fetchGameById(gameId: string): Promise<GameRecord | false> {
  return askOrFalse(
    "fetchGameById",
    GameRecordSchema,
    () => apiFetch(`/game/${encodeURIComponent(gameId)}`),
    pageWording,
  );
}
