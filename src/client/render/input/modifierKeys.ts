type ModifierFlags = Pick<KeyboardEvent, "altKey" | "ctrlKey" | "shiftKey" | "metaKey">;

/** Whether an action's key is down, as far as the event can tell: only modifiers can be. */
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

/** Ctrl and Alt together belong to the system or to another program. */
export function isAltKeyHeld(code: string, event: ModifierFlags): boolean {
  const isAlt = code === "AltLeft" || code === "AltRight";
  return isModifierPressed(code, event) && !(isAlt && event.ctrlKey);
}
