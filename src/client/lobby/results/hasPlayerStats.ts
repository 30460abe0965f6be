import type { GameRecordPlayer } from "../../../protocol/match/gameRecordSchema";

/** Whoever never entered the map has nothing to be ranked by. */
export function hasPlayerStats({ stats }: Pick<GameRecordPlayer, "stats">): boolean {
  return Boolean(stats?.units || stats?.killedAt !== undefined || stats?.conquests);
}
