import { localStore } from "../../foundation/storage";
import { clearUserMeCache } from "./accountCache";

export type RefreshStatus =
  | { status: "ok" }
  /** The player is a guest. */
  | { status: "missing_refresh" }
  | { status: "revoked"; code: string }
  | { status: "account_disabled" }
  /** The session may still be valid. */
  | { status: "temporary_failure"; reason: string };

const pendingLogoutKey = "duskward_unheard_logout";

/** The player of this page. */
export const authState = {
  /** The token of an account. */
  verifiedToken: null as string | null,
  guestToken: null as string | null,
  lastRefreshStatus: null as RefreshStatus | null,
  /** Counts sign-ins and sign-outs. A response for an earlier player is recognised by this. */
  changes: 0,
  /**
   * The player has signed out, but the service doesn't know yet: a refresh would restore the
   * session. This value is stored, because the page reloads after a logout.
   */
  get isLogoutPending(): boolean {
    return localStore.get(pendingLogoutKey) !== null;
  },
  set isLogoutPending(isPending: boolean) {
    if (isPending) localStore.set(pendingLogoutKey, "1");
    else localStore.remove(pendingLogoutKey);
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
  authState.isLogoutPending = false;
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

/** Whether the player may have an account that the service couldn't confirm at the last try. */
export function isAccountUnreachable(): boolean {
  return !hasVerifiedJwt() && authState.lastRefreshStatus?.status === "temporary_failure";
}
