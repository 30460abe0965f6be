/*
 * Maps the reasons for a voice failure to the keys of the texts that the player sees.
 */
import type { TextKey } from "../../foundation/text/textKeys";
import type { VoiceFailure } from "./voiceRequests";

export const connectFailedKey = "voice_ptt.connect_failed";
export const micDeniedKey = "voice_ptt.mic_denied";

/**
 * Partial, so the compiler doesn't report a reason without a text. Those reasons, such as
 * "network", "session_expired" and "not_eligible", get the general `connectFailedKey`.
 */
const voiceErrorKeys: Partial<Record<VoiceFailure, TextKey>> = {
  not_enabled: "voice_ptt.service_unavailable",
  verified_required: "voice_ptt.verified_required",
  not_in_game: "voice_ptt.not_in_game",
  game_not_started: "voice_ptt.game_not_started",
  game_ended: "voice_ptt.game_ended",
  not_team_mode: "voice_ptt.not_team_mode",
  tier_not_enabled: "voice_ptt.tier_not_enabled",
  no_team_assignment: "voice_ptt.no_team_assignment",
};

/** The text that tells the player about the failure. */
export function voiceErrorKey(reason: VoiceFailure): TextKey {
  return voiceErrorKeys[reason] ?? connectFailedKey;
}
