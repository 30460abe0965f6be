import type { TextKey } from "../../foundation/text/textKeys";

/** "auto" while the page switches voice on by itself, "user" once the player has asked. */
export type ConnectPhase = "idle" | "auto" | "user";

/** How the voice of the running match stands, for whoever shows it. */
export interface VoiceUiState {
  readonly available: boolean;
  readonly enabled: boolean;
  readonly connected: boolean;
  readonly transmitting: boolean;
  readonly activeSpeakers: readonly string[];
  readonly errorKey: TextKey | null;
  readonly connectPhase: ConnectPhase;
}

declare global {
  interface DocumentEventMap {
    "voice-ui-state": CustomEvent<VoiceUiState>;
  }
}
