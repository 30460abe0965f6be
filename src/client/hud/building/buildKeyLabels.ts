/*
 * Turns key bindings into short labels, such as "1" for "Digit1" and "B" for "KeyB". Stored keys
 * are read once per call of loadKeyLabels; actions without a valid one use the default.
 */
import {
  DEFAULT_KEYBINDS,
  KEYBINDS_KEY,
  type KeybindAction,
} from "../../foundation/settings/keybinds";
import { localStore } from "../../foundation/storage";

/** Returns a function that gives the label of an action's key, or "" if it has no key. */
export function loadKeyLabels(): (action: KeybindAction) => string {
  const storedKeys = new Map(
    Object.entries(storedKeybinds()).flatMap(([action, entry]) =>
      hasKey(entry) ? [[action, entry.key]] : [],
    ),
  );
  return (action) => {
    const key = storedKeys.get(action) ?? DEFAULT_KEYBINDS[action];
    return key.replace("Digit", "").replace("Key", "").toUpperCase();
  };
}

function storedKeybinds(): object {
  try {
    const stored: unknown = JSON.parse(localStore.get(KEYBINDS_KEY) ?? "{}");
    // Valid JSON may still be null, which `Object` turns into an empty object, so `Object.entries`
    // doesn't throw.
    return Object(stored);
  } catch (error) {
    console.warn("Invalid keybinds JSON:", error);
    return {};
  }
}

function hasKey(entry: unknown): entry is { key: string } {
  return (
    typeof entry === "object" && entry !== null && "key" in entry && typeof entry.key === "string"
  );
}
