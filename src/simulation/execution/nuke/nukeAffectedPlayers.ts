import { structureTypes, type UnitType } from "../../../protocol/vocabulary";
import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";
import type { NukeMagnitude } from "../../rules/nukes";

/** What both the match and the page's mirror of it can tell about the land around a target. */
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

/** How much land everybody has in a blast, by small id. At the rim a tile counts half. */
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

/** The small ids of all who take a blast as an attack: much of their land or a structure is hit. */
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
