/*
 * Turns the loosely typed achievement data of an account into the difficulties won on each map.
 * Entries with an unknown map or difficulty are dropped, and an account that is absent or has no
 * usable data gives an empty map.
 */
import { isRecord } from "../../../protocol/fieldSchemas";
import { gameMaps } from "../../../protocol/maps";
import type { UserMeResponse } from "../../../protocol/services/account";
import { Difficulty } from "../../../protocol/vocabulary";
import type { MapWins } from "../options/GameConfigSettingsData";

/** The player's wins in solo matches, from the achievements of the account. */
export function readMapWins(userMe: UserMeResponse | false): MapWins {
  const achievements = userMe ? userMe.player.achievements : undefined;
  const wins = achievements?.find(({ type }) => type === "singleplayer-map")?.data;
  const mapWins = new Map<string, Set<Difficulty>>();
  for (const win of Array.isArray(wins) ? wins : []) {
    if (!isRecord(win)) continue;
    const map = gameMaps.find((name) => name === win.mapName);
    const difficulty = Object.values(Difficulty).find((name) => name === win.difficulty);
    if (!map || !difficulty) continue;
    // Wins on one map share one set, so a second difficulty joins the first and a repeated win
    // changes nothing.
    mapWins.set(map, (mapWins.get(map) ?? new Set()).add(difficulty));
  }
  return mapWins;
}
