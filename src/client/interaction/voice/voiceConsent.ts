import { localStore } from "../../foundation/storage";

const VOICE_CONSENT_KEY = "voice_ptt.consent.v1";

/** Whether the player has agreed to voice chat. Then the page doesn't ask again. */
export function hasStoredConsent(): boolean {
  return localStore.get(VOICE_CONSENT_KEY) === "true";
}

export function storeConsent(): void {
  localStore.set(VOICE_CONSENT_KEY, "true");
}
