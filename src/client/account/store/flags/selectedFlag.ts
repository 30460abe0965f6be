import { localStore } from "../../../foundation/storage";

const flagKey = "flag";

declare global {
  interface WindowEventMap {
    "flag-change": CustomEvent<{ flag: string }>;
  }
}

/** The code of the player's flag. Empty or "xx" if the player has none. */
export function storedFlag(): string {
  return localStore.get(flagKey) ?? "";
}

export function selectFlag(source: HTMLElement, flag: string): void {
  localStore.set(flagKey, flag);
  dispatchFlagChange(source, flag);
}

export function dispatchFlagChange(source: HTMLElement, flag: string): void {
  source.dispatchEvent(
    new CustomEvent("flag-change", { detail: { flag }, bubbles: true, composed: true }),
  );
}
