type ModifierFlags = Pick<KeyboardEvent, "altKey" | "ctrlKey" | "shiftKey" | "metaKey">;

/** Whether the key `code` is held during an event. Always false for keys that are not modifiers. */
export function isModifierPressed(code: string, event: ModifierFlags): boolean {
  switch (code) {
    case "AltLeft":
    case "AltRight":
      return event.altKey;
    case "ControlLeft":
    case "ControlRight":
      return event.ctrlKey;
    case "ShiftLeft":
    case "ShiftRight":
      return event.shiftKey;
    case "MetaLeft":
    case "MetaRight":
      return event.metaKey;
    default:
      return false;
  }
}

/** Alt doesn't count while Ctrl is held, because the system uses Ctrl and Alt together. */
export function isAltKeyHeld(code: string, event: ModifierFlags): boolean {
  const isAlt = code === "AltLeft" || code === "AltRight";
  return isModifierPressed(code, event) && !(isAlt && event.ctrlKey);
}
