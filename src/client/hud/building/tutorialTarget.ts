import { nothing } from "lit";
import { UnitType } from "../../../protocol/vocabulary";

/** The attribute value by which the tutorial finds a button. */
export function tutorialTarget(type: UnitType): string | typeof nothing {
  if (type === UnitType.City) return "hud-build-city";
  return type === UnitType.Port ? "hud-build-port" : nothing;
}
