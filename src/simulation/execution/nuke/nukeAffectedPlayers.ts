import { structureTypes, type UnitType } from "../../../protocol/vocabulary";
import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";
import type { NukeMagnitude } from "../../rules/nukes";

/** The queries that both the game and the page's `GameView` can answer. */
export interface BlastSite extends Pick<ReadonlyGameMap, "circleSearch" | "ownerID"> {
  nearbyUnits(
    tile: TileRef,
    range: number,
    types: readonly UnitType[],
  ): readonly { unit: { owner(): { smallID(): number } } }[];
}

export interface PlannedBlast {
  game: BlastSite;
  targetTile: TileRef;
  magnitude: NukeMagnitude;
}

/** The tiles of each player in a blast, by small id. Those outside the inner radius count half. */
export function computeNukeBlastCounts({
  game,
  targetTile,
  magnitude,
}: PlannedBlast): Map<number, number> {
  const counts = new Map<number, number>();
  const innerSquared = magnitude.inner * magnitude.inner;
  game.circleSearch(targetTile, magnitude.outer, (tile, distSquared) => {
    const owner = game.ownerID(tile);
    if (owner !== 0) {
      counts.set(owner, (counts.get(owner) ?? 0) + (distSquared <= innerSquared ? 1 : 0.5));
    }
    return false;
  });
  return counts;
}

/** The small ids of all players who lose a structure, or more land than the threshold. */
export function nukeAffectedPlayers({
  threshold,
  ...blast
}: PlannedBlast & { threshold: number }): Set<number> {
  const { game, targetTile, magnitude } = blast;
  const affected = new Set<number>();
  for (const [owner, count] of computeNukeBlastCounts(blast)) {
    if (count > threshold) affected.add(owner);
  }
  for (const { unit } of game.nearbyUnits(targetTile, magnitude.outer, structureTypes.types)) {
    affected.add(unit.owner().smallID());
  }
  return affected;
}
