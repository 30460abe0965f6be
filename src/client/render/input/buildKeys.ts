import { UnitType } from "../../../protocol/vocabulary";
import type { KeybindAction, Keybinds } from "../../foundation/settings/keybinds";

/** Where two share a key, the first one wins. */
const buildActions: readonly (readonly [KeybindAction, UnitType])[] = [
  ["buildCity", UnitType.City],
  ["buildFactory", UnitType.Factory],
  ["buildPort", UnitType.Port],
  ["buildDefensePost", UnitType.DefensePost],
  ["buildMissileSilo", UnitType.MissileSilo],
  ["buildSamLauncher", UnitType.SAMLauncher],
  ["buildAtomBomb", UnitType.AtomBomb],
  ["buildHydrogenBomb", UnitType.HydrogenBomb],
  ["buildWarship", UnitType.Warship],
  ["buildMIRV", UnitType.MIRV],
];

/** What the key builds. The digits of the keypad stand in for those above the letters. */
export function resolveBuildKeybind(keybinds: Keybinds, code: string): UnitType | undefined {
  const digit = digitOf(code);
  const found =
    buildActions.find(([action]) => keybinds[action] === code) ??
    buildActions.find(([action]) => digit !== undefined && digitOf(keybinds[action]) === digit);
  return found?.[1];
}

function digitOf(code: string): string | undefined {
  return /^(?:Digit|Numpad)([0-9])$/.exec(code)?.[1];
}
