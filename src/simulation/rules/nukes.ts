import { UnitType } from "../../protocol/vocabulary";
import { exp } from "../basics/exactMath";

/** Two radii in tiles. A nuke destroys the land within `inner`, and parts of it up to `outer`. */
export interface NukeMagnitude {
  inner: number;
  outer: number;
}

export function nukeMagnitudes(type: UnitType): NukeMagnitude {
  switch (type) {
    case UnitType.MIRVWarhead:
      return { inner: 12, outer: 18 };
    case UnitType.AtomBomb:
      return { inner: 12, outer: 30 };
    case UnitType.HydrogenBomb:
      return { inner: 80, outer: 100 };
    default:
      throw new Error(`Unknown nuke type: ${type}`);
  }
}

/** How many troops a player loses with each destroyed tile. */
export function nukeDeathFactor(
  type: UnitType,
  troops: number,
  tilesOwned: number,
  maxTroops: number,
): number {
  if (type !== UnitType.MIRVWarhead) return (5 * troops) / Math.max(1, tilesOwned);
  // Many warheads fall together, so 3% of the maximum are safe from them.
  const exposed = Math.max(0, troops - 0.03 * maxTroops);
  return 500 * (1 - exp((-2 * exposed) / maxTroops));
}
