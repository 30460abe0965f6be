import { localStore } from "../../../foundation/storage";

const flagKey = "flag";

declare global {
  interface WindowEventMap {
    "flag-change": CustomEvent<{ flag: string }>;
  }
}

/** The code of the player's flag. Empty, or that of no flag, where none was chosen. */
export function storedFlag(): string {
  return localStore.get(flagKey) ?? "";
}

export function wearFlag(source: HTMLElement, flag: string): void {
  localStore.set(flagKey, flag);
  announceFlag(source, flag);
}

export function announceFlag(source: HTMLElement, flag: string): void {
  source.dispatchEvent(
    new CustomEvent("flag-change", { detail: { flag }, bubbles: true, composed: true }),
  );
}
