import type { MatchmakingServerMessage } from "../../../protocol/services/matchmaking";
import type { TextKey } from "../../foundation/text/textKeys";

/** The state of the search for a ranked opponent. */
export type MatchmakingPhase =
  | "idle"
  | "preflight"
  | "connecting"
  | "queued"
  | "offered"
  | "waiting_for_game"
  /** The match was found, and the page is joining it. */
  | "joining"
  | "failed"
  | "cancelled";

export function matchmakingPhaseForMessage(message: MatchmakingServerMessage): MatchmakingPhase {
  switch (message.type) {
    case "queue-joined":
      return "queued";
    case "match-offer":
      return "offered";
    case "match-assignment":
      return "waiting_for_game";
    case "error":
      return message.code === "replaced" ? "cancelled" : "failed";
  }
}

/** What the page tells the player in each phase. */
export function matchmakingWait(phase: MatchmakingPhase) {
  switch (phase) {
    case "idle":
    case "preflight":
    case "connecting":
      return { textKey: "matchmaking_modal.connecting", color: "blue" } as const;
    case "queued":
    case "offered":
      return { textKey: "matchmaking_modal.searching", color: "green" } as const;
    default:
      return { textKey: "matchmaking_modal.waiting_for_game", color: "yellow" } as const;
  }
}

const errorKeys: Partial<Record<string, TextKey>> = {
  unauthorized: "matchmaking_modal.error_auth",
  guest_forbidden: "matchmaking_modal.error_auth",
  duel_committed: "matchmaking_modal.error_duel_committed",
  upgrade_required: "matchmaking_modal.error_upgrade",
  offer_expired: "matchmaking_modal.error_offer_expired",
  opponent_left: "matchmaking_modal.error_opponent_left",
  same_player: "matchmaking_modal.same_player",
};

/** Codes without their own text, such as new ones of the services, get a general text. */
export function matchmakingErrorKey(code: string): TextKey {
  return errorKeys[code] ?? "matchmaking_modal.error";
}
