import {
  DEFAULT_KEYBINDS,
  KEYBINDS_KEY,
  type KeybindAction,
} from "../../foundation/settings/keybinds";
import { localStore } from "../../foundation/storage";

/** Answers what stands on the key of an action: nothing for one without a key. */
export function loadKeyLabels(): (action: KeybindAction) => string {
  const typed = new Map(
    Object.entries(storedKeybinds()).flatMap(([action, entry]) =>
      hasKey(entry) ? [[action, entry.key]] : [],
    ),
  );
  return (action) => {
    const key = typed.get(action) ?? DEFAULT_KEYBINDS[action];
    return key.replace("Digit", "").replace("Key", "").toUpperCase();
  };
}

function storedKeybinds(): object {
  try {
    const stored: unknown = JSON.parse(localStore.get(KEYBINDS_KEY) ?? "{}");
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
