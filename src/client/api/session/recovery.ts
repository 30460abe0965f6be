/*
 * Gets the player a session when the page starts and before a join. `recoverSession` wants an
 * account: it checks the session at hand, then tries the phone's stored tokens or, in a browser, a
 * refresh. `ensurePlaySession` also accepts a guest and requests a guest token as its last resort.
 * Both rely on the refresh status left in `authState`, which distinguishes an account that can't
 * be reached from a player without one.
 */
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { isAppMode } from "../../foundation/page/runtimeConfig";
import { hasActiveGameSessionPin } from "../routing/gameSessionPins";
import {
  moveTokensOutOfPreferences,
  readStoredGuestToken,
  readStoredRefreshToken,
} from "./appCredentials";
import { authState, currentToken, hasVerifiedJwt, isAccountUnreachable } from "./authState";
import { getGameJoinToken } from "./gameTokens";
import { getGuestToken, guestRenewalSeconds } from "./guest";
import { decodeClaims, secondsLeft } from "./jwt";
import { refreshAuth, refreshAuthOnce } from "./refresh";
import { getAccountSession, hasValidLocalToken, isLoggedIn } from "./session";

export interface SessionRecovery {
  recovered: boolean;
  reason:
    | "already_logged_in"
    | "ok"
    | "temporary_failure"
    | "account_disabled"
    | "revoked"
    | "missing_refresh";
}

/** Restores the session of an account when the page starts. */
export async function recoverSession(): Promise<SessionRecovery> {
  console.log("[Auth] session recovery started");
  if (await getAccountSession(false)) return recovered("already_logged_in", "already_logged_in");
  if (isAppMode()) {
    await restoreStoredAppSession();
    // Checked again, because the phone may have restored only a guest, which doesn't count as
    // recovered here.
    if (await getAccountSession(false)) return recovered("ok", "app_stored_refresh");
  } else {
    const { status } = await refreshAuthOnce();
    if (status === "ok" && hasVerifiedJwt()) return recovered("ok", "web_cookie_refresh");
  }
  return notRecovered();
}

function recovered(reason: "already_logged_in" | "ok", source: string): SessionRecovery {
  console.log(`[Auth] session recovery succeeded reason=${source}`);
  return { recovered: true, reason };
}

function notRecovered(): SessionRecovery {
  const status = authState.lastRefreshStatus?.status;
  // Without a refresh so far there is no status, and "ok" can be left over from an earlier
  // refresh. Neither explains the missing session, so both are reported as "missing_refresh".
  const reason = status === undefined || status === "ok" ? "missing_refresh" : status;
  if (reason === "temporary_failure") {
    console.warn(`[Auth] session recovery deferred reason=${reason}`);
  } else {
    console.log(`[Auth] session recovery failed reason=${reason}`);
  }
  return { recovered: false, reason };
}

/** Restores the session that the phone app has stored. Does nothing in a browser. */
export async function restoreStoredAppSession(): Promise<void> {
  if (!isAppMode()) return;
  // Has to come first, because the reads below look only in the encrypted store.
  await moveTokensOutOfPreferences();
  // The account goes before the guest: if the refresh signs the player in, the stored guest token
  // isn't read.
  if (!currentToken() && (await readStoredRefreshToken())) await refreshAuth();
  if (!currentToken()) authState.guestToken = await usableStoredGuestToken();
  if (currentToken()) announceSession("stored-session");
}

async function usableStoredGuestToken(): Promise<string | null> {
  const token = await readStoredGuestToken();
  const claims = token && decodeClaims(token);
  // The limit is the same as in `getGuestToken`, which would replace a token with 45 seconds left
  // at once.
  return claims && secondsLeft(claims) > guestRenewalSeconds ? token : null;
}

export interface PlaySession {
  ok: boolean;
  /**
   * True if this call has put a new guest token into `authState`, whether or not there was one
   * before.
   */
  guestTokenRenewed: boolean;
}

/** An account's token that expires sooner might expire during a join, so it is renewed first. */
const minJoinSeconds = 120;

/** Makes sure that the player has a session for joining or reconnecting. */
export async function ensurePlaySession(): Promise<PlaySession> {
  let guestTokenRenewed = false;
  try {
    if (isAccountRefreshDue()) await refreshAuth();
    if (await isLoggedIn(false)) {
      announceSession("ensure-play-session");
      return { ok: true, guestTokenRenewed };
    }
    // With an unreachable account, restoring could only repeat the refresh that has failed.
    if (!isAccountUnreachable()) await restoreStoredAppSession();
    if (await isLoggedIn(false)) return { ok: true, guestTokenRenewed };
    // Only the phone app can have this token. The account may still be valid, so no guest is
    // created in its place, and the result is ok even though the page may hold no token yet. A
    // browser continues below with a guest.
    if (isAccountUnreachable() && (await readStoredRefreshToken())) {
      return { ok: true, guestTokenRenewed };
    }
    // Remembered now, because a new guest token overwrites the field.
    const heldToken = authState.guestToken;
    const token = await (isAccountUnreachable() ? getGuestToken() : getGameJoinToken());
    // The second condition excludes an account's token, and a guest token that was not kept
    // because the player signed in or out meanwhile.
    guestTokenRenewed = token !== heldToken && token === authState.guestToken;
    if (await isLoggedIn(false)) {
      announceSession("guest-mint");
      return { ok: true, guestTokenRenewed };
    }
  } catch (error) {
    console.warn("[Auth] ensurePlaySession failed:", error);
  }
  // Also reached after an error: a failed renewal doesn't prevent play while `hasValidLocalToken`
  // still accepts what the page holds.
  return { ok: hasValidLocalToken(), guestTokenRenewed };
}

function isAccountRefreshDue(): boolean {
  const claims = authState.verifiedToken && decodeClaims(authState.verifiedToken);
  // An account's token with 119 seconds left is due, one with 120 is not.
  if (claims) return secondsLeft(claims) < minJoinSeconds;
  // The player returns from guest to account once it can be reached, but not during a game.
  const isGuestInGame = authState.guestToken !== null && hasActiveGameSessionPin();
  return isAccountUnreachable() && !isGuestInGame;
}

/** Continues joins that waited for a session, and makes the tutorial load the player's progress. */
function announceSession(source: "stored-session" | "ensure-play-session" | "guest-mint"): void {
  dispatchDocumentEvent("auth-session-ready", { source });
}
