/*
 * Finds the key for each action on the help page and the label to print for it. `getKeybinds` lays
 * the player's stored keys over the defaults, and `getKeyLabel` later turns such a code into a
 * short text. Damaged settings lead to a warning and the defaults, so the page can still be
 * rendered.
 */
import { platformInfo } from "../foundation/platform/platformInfo";
import { KEYBINDS_KEY, UNBOUND_KEY } from "../foundation/settings/keybinds";
import { localStore } from "../foundation/storage";
import { keyCodeLabel } from "../foundation/text/keyCodeLabel";

/** The default keys. Players cannot change `shiftKey` and `resetGfx` on the settings page. */
const helpKeybinds = {
  toggleView: "Space",
  coordinateGrid: "KeyM",
  centerCamera: "KeyC",
  moveUp: "KeyW",
  moveDown: "KeyS",
  moveLeft: "KeyA",
  moveRight: "KeyD",
  zoomOut: "KeyQ",
  zoomIn: "KeyE",
  attackRatioDown: "KeyT",
  attackRatioUp: "KeyY",
  swapDirection: "KeyU",
  shiftKey: "ShiftLeft",
  modifierKey: platformInfo.isMac ? "MetaLeft" : "ControlLeft",
  altKey: "AltLeft",
  resetGfx: "KeyR",
  pushToTalk: "KeyV",
};

export type HelpAction = keyof typeof helpKeybinds;
export type HelpKeybinds = Readonly<Record<HelpAction, string>>;

/** Unbound actions get their default key, so that the help page shows all actions. */
export function getKeybinds(): HelpKeybinds {
  try {
    // Without stored settings the empty table leaves the defaults in force.
    const stored: unknown = JSON.parse(localStore.get(KEYBINDS_KEY) ?? "{}");
    if (typeof stored !== "object" || stored === null) throw new TypeError("no table of keys");
    const codes = Object.entries(stored).flatMap(([action, entry]) => {
      // An entry is a bare code or an object with the code in `value`. An object whose `value` is
      // no string stays an object here and is dropped in the next step.
      const code = isKeybindObject(entry) ? entry.value : entry;
      return typeof code === "string" && code !== UNBOUND_KEY ? [[action, code]] : [];
    });
    // The stored codes come last, so they win. Dropped entries are absent rather than undefined,
    // which would overwrite a default.
    return { ...helpKeybinds, ...Object.fromEntries(codes) };
  } catch (error) {
    console.warn("Invalid keybinds JSON:", error);
    return helpKeybinds;
  }
}

export function isKeybindObject(value: unknown): value is { value: string } {
  return (
    typeof value === "object" &&
    value !== null &&
    "value" in value &&
    typeof value.value === "string"
  );
}

const fixedLabels: Readonly<Partial<Record<string, string>>> = {
  ShiftLeft: "⇧ Shift",
  ShiftRight: "⇧ Shift",
  ControlLeft: "Ctrl",
  ControlRight: "Ctrl",
  AltLeft: "Alt",
  AltRight: "Alt",
  MetaLeft: "⌘",
  MetaRight: "⌘",
  ArrowUp: "↑",
  ArrowDown: "↓",
  ArrowLeft: "←",
  ArrowRight: "→",
};

/** The label for a `KeyboardEvent.code`. */
export function getKeyLabel(code = ""): string {
  // At most one group matches: "KeyE" gives the letter E, "Digit7" gives 7 and "Numpad8" gives 8.
  // Other codes, such as "Minus", leave them undefined and go on to the fixed labels and then to
  // `keyCodeLabel`.
  const [, letter, digit, numpad] = /^(?:Key(.)|Digit(.*)|Numpad(.*))$/.exec(code) ?? [];
  if (numpad !== undefined) return `Num ${numpad}`;
  return fixedLabels[code] ?? letter ?? digit ?? keyCodeLabel(code);
}
