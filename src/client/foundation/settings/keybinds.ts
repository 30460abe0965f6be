import { platformInfo } from "../platform/platformInfo";
import { localStore } from "../storage";

export const KEYBINDS_KEY = "settings.keybinds";
/** Stored instead of a key code for an action without a key. */
export const UNBOUND_KEY = "Null";

/** The default key of each action, as a `KeyboardEvent.code`. */
export const DEFAULT_KEYBINDS = {
  toggleView: "Space",
  coordinateGrid: "KeyM",
  pushToTalk: "KeyV",
  buildCity: "Digit1",
  buildFactory: "Digit2",
  buildPort: "Digit3",
  buildDefensePost: "Digit4",
  buildMissileSilo: "Digit5",
  buildSamLauncher: "Digit6",
  buildWarship: "Digit7",
  buildAtomBomb: "Digit8",
  buildHydrogenBomb: "Digit9",
  buildMIRV: "Digit0",
  modifierKey: platformInfo.isMac ? "MetaLeft" : "ControlLeft",
  altKey: "AltLeft",
  attackRatioDown: "KeyT",
  attackRatioUp: "KeyY",
  boatAttack: "KeyB",
  groundAttack: "KeyG",
  swapDirection: "KeyU",
  zoomOut: "KeyQ",
  zoomIn: "KeyE",
  centerCamera: "KeyC",
  moveUp: "KeyW",
  moveLeft: "KeyA",
  moveDown: "KeyS",
  moveRight: "KeyD",
};

export type KeybindAction = keyof typeof DEFAULT_KEYBINDS;

/** The stored keys may include actions that are not in `DEFAULT_KEYBINDS`. */
export type Keybinds = Record<KeybindAction, string> & Partial<Record<string, string>>;

export function loadKeybinds(): Keybinds {
  return { ...DEFAULT_KEYBINDS, ...storedKeybinds() };
}

function storedKeybinds(): Record<string, string> {
  try {
    const stored: unknown = JSON.parse(localStore.get(KEYBINDS_KEY) ?? "{}");
    const codes = Object.entries(Object(stored)).map(([action, entry]) => [action, codeOf(entry)]);
    return Object.fromEntries(codes.filter(([, code]) => typeof code === "string"));
  } catch (error) {
    console.warn("Invalid keybinds JSON:", error);
    return {};
  }
}

/** In older entries the code is not wrapped in an object. */
function codeOf(entry: unknown): unknown {
  return typeof entry === "object" && entry !== null && "value" in entry ? entry.value : entry;
}
