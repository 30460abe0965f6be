import { dispatchWindowEvent } from "../../foundation/page/pageEvents";

export type AuthFailureType =
  | "refresh_failure"
  | "websocket_auth_close"
  | "join_failure"
  | "rejoin_identity_missing"
  | "rejoin_token_failure"
  | "forced_sign_in_prompt"
  | "host_auth_failure"
  | "matchmaking_auth_failure";

declare global {
  interface WindowEventMap {
    "auth-failure": CustomEvent<{ type: AuthFailureType }>;
  }
}

/** Reports to the console and to this page's screens. Sends nothing to a server. */
export function emitAuthFailure(type: AuthFailureType, fields: object = {}): void {
  const report = { type, ...fields };
  console.warn(`[AuthTelemetry] ${type}`, report);
  dispatchWindowEvent("auth-failure", report);
}
