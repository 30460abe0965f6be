import type { TextKey } from "../../foundation/text/textKeys";

/** "auto" while the page joins the room by itself, "user" after the player has asked for it. */
export type ConnectPhase = "idle" | "auto" | "user";

/** The state of voice chat in the running match, for the elements that show it. */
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
