import { UnitType } from "../../protocol/vocabulary";
import { exp } from "../basics/exactMath";

/** Radii in tiles. Within the inner one nothing remains. */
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

/** The troops that a player loses with one tile. */
export function nukeDeathFactor(
  type: UnitType,
  troops: number,
  tilesOwned: number,
  maxTroops: number,
): number {
  if (type !== UnitType.MIRVWarhead) return (5 * troops) / Math.max(1, tilesOwned);
  // Many warheads fall at once, so they spare the last few per cent.
  const exposed = Math.max(0, troops - 0.03 * maxTroops);
  return 500 * (1 - exp((-2 * exposed) / maxTroops));
}
