import type { GameRecordPlayer } from "../../../protocol/match/gameRecordSchema";

/** False for players who never entered the map. They are not ranked. */
export function hasPlayerStats({ stats }: Pick<GameRecordPlayer, "stats">): boolean {
  return Boolean(stats?.units || stats?.killedAt !== undefined || stats?.conquests);
}
