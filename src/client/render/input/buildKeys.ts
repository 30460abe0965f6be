import type { BuildableType } from "../../../protocol/vocabulary";
import { buildCatalogue, keyOrder } from "../../foundation/buildCatalogue";
import type { Keybinds } from "../../foundation/settings/keybinds";

/** What a key builds. Digits on the number pad count as those above the letters, and vice versa. */
export function resolveBuildKeybind(keybinds: Keybinds, code: string): BuildableType | undefined {
  const keyOf = (type: BuildableType) => keybinds[buildCatalogue[type].action];
  const digit = digitOf(code);
  return (
    keyOrder.find((type) => keyOf(type) === code) ??
    keyOrder.find((type) => digit !== undefined && digitOf(keyOf(type)) === digit)
  );
}

function digitOf(code: string): string | undefined {
  return /^(?:Digit|Numpad)([0-9])$/.exec(code)?.[1];
}
