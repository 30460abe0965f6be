import { localStore } from "../../foundation/storage";

const VOICE_CONSENT_KEY = "voice_ptt.consent.v1";

/** Whether the player has agreed to talk with the team. It is never asked again. */
export function hasStoredConsent(): boolean {
  return localStore.get(VOICE_CONSENT_KEY) === "true";
}

export function storeConsent(): void {
  localStore.set(VOICE_CONSENT_KEY, "true");
}
