import { localStore } from "../../foundation/storage";
import { clearUserMeCache } from "./accountCache";

export type RefreshStatus =
  | { status: "ok" }
  /** Nobody is signed in. */
  | { status: "missing_refresh" }
  | { status: "revoked"; code: string }
  | { status: "account_disabled" }
  /** Says nothing about the session. */
  | { status: "temporary_failure"; reason: string };

const unheardLogoutKey = "duskward_unheard_logout";

/** Who plays on this page. Only this folder writes it. */
export const authState = {
  /** The token of an account. */
  verifiedToken: null as string | null,
  /** The token of a player without one. */
  guestToken: null as string | null,
  lastRefreshStatus: null as RefreshStatus | null,
  /** Grows with every sign-in and sign-out, so that a late answer finds out. */
  changes: 0,
  /**
   * The player has left, but the service still has a session that a refresh would bring back.
   * In storage, since the page reloads after a logout.
   */
  get unheardLogout(): boolean {
    return localStore.get(unheardLogoutKey) !== null;
  },
  set unheardLogout(isUnheard: boolean) {
    if (isUnheard) localStore.set(unheardLogoutKey, "1");
    else localStore.remove(unheardLogoutKey);
  },
};

export function getLastRefreshStatus(): RefreshStatus | null {
  return authState.lastRefreshStatus;
}

export function currentToken(): string | null {
  return authState.verifiedToken ?? authState.guestToken;
}

export function hasVerifiedJwt(): boolean {
  return authState.verifiedToken !== null;
}

export function holdVerifiedToken(jwt: string): void {
  authState.verifiedToken = jwt;
  authState.unheardLogout = false;
  authState.guestToken = null;
  authState.changes++;
  clearUserMeCache();
}

export function clearAuthTokens(): void {
  authState.verifiedToken = null;
  authState.guestToken = null;
  authState.changes++;
  clearUserMeCache();
}

/** Whether an account may be signed in that its service could not confirm just now. */
export function isAccountOutOfReach(): boolean {
  return !hasVerifiedJwt() && authState.lastRefreshStatus?.status === "temporary_failure";
}
