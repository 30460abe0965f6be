/*
 * Draws one map uniformly at random, without solo-only maps unless the caller includes them.
 */
import { type GameMapType, gameMaps, isSoloOnlyMap } from "../../../protocol/maps";

export function pickRandomMap({ includeSoloOnly = false } = {}): GameMapType {
  const maps = includeSoloOnly ? gameMaps : gameMaps.filter((map) => !isSoloOnlyMap(map));
  return maps[Math.floor(Math.random() * maps.length)];
}
