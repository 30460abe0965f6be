/*
 * Stores the player's keys as JSON and answers questions about them. Reading checks the syntax,
 * then the outer shape, then each entry, and gives up with a warning at the first failure. The
 * other functions work on the record they are given and do not read storage.
 */
import { z } from "zod";
import {
  DEFAULT_KEYBINDS,
  KEYBINDS_KEY,
  type KeybindAction,
  UNBOUND_KEY,
} from "../../foundation/settings/keybinds";
import { localStore } from "../../foundation/storage";

const KeybindEntrySchema = z.object({
  /** A `KeyboardEvent.code`, or several of which only the first counts. */
  value: z.union([z.string(), z.array(z.string())]),
  /** The `KeyboardEvent.key` that the player pressed. Missing after a reset. */
  key: z.string().optional(),
});
/**
 * One wrong entry rejects the whole record. Names of actions are not checked.
 */
const SavedKeybindsSchema = z.record(z.string(), KeybindEntrySchema);

export type SavedKeybinds = Readonly<Record<string, z.infer<typeof KeybindEntrySchema>>>;

/** Null when no valid keybinds are stored. */
export function readSavedKeybinds(): SavedKeybinds | null {
  const text = localStore.get(KEYBINDS_KEY);
  if (!text) return null;
  let saved: unknown;
  try {
    saved = JSON.parse(text);
  } catch (error) {
    console.warn("Invalid keybinds JSON:", error);
    return null;
  }
  // typeof also gives "object" for null and for arrays, so both are excluded by hand.
  if (typeof saved !== "object" || saved === null || Array.isArray(saved)) {
    console.warn("Invalid keybinds data: expected non-array object. Ignoring saved data.");
    return null;
  }
  const result = SavedKeybindsSchema.safeParse(saved);
  if (result.success) return result.data;
  console.warn("Invalid keybinds structure. Ignoring saved data.", result.error.issues);
  return null;
}

export function saveKeybinds(keybinds: SavedKeybinds): void {
  localStore.set(KEYBINDS_KEY, JSON.stringify(keybinds));
}

/** Undefined for an action that has its default key. */
export function savedCode(keybinds: SavedKeybinds, action: string): string | undefined {
  const value = keybinds[action]?.value;
  // A list such as ["KeyE", "KeyQ"] gives "KeyE".
  return typeof value === "string" ? value : value && (value[0] ?? "");
}

export function isKeyTaken(keybinds: SavedKeybinds, action: KeybindAction, code: string): boolean {
  if (code === UNBOUND_KEY) return false;
  // Actions with default keys may have no saved entry, so both sources are needed.
  const actions = new Set([...Object.keys(DEFAULT_KEYBINDS), ...Object.keys(keybinds)]);
  // An action may keep its own key without a conflict.
  actions.delete(action);
  const defaults: Partial<Record<string, string>> = DEFAULT_KEYBINDS;
  // A saved code hides the default, so moving an action to another key frees its default for
  // others.
  return [...actions].some((other) => (savedCode(keybinds, other) ?? defaults[other]) === code);
}
