import type { UnitType } from "../../../protocol/vocabulary";

/** A new list, by which a screen notices the change. */
export function toggleDisabledUnit(
  disabledUnits: readonly UnitType[],
  unit: UnitType,
  disable: boolean,
): UnitType[] {
  return disable
    ? [...disabledUnits, unit]
    : disabledUnits.filter((disabledUnit) => disabledUnit !== unit);
}
