import type { UnitType } from "../../../protocol/vocabulary";

/** Returns a new list, by which Lit detects the change. */
export function toggleDisabledUnit(
  disabledUnits: readonly UnitType[],
  unit: UnitType,
  disable: boolean,
): UnitType[] {
  return disable
    ? [...disabledUnits, unit]
    : disabledUnits.filter((disabledUnit) => disabledUnit !== unit);
}
