import { z } from "zod";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { jsonBody } from "../http/apiFetch";
import { authServerFetch } from "../http/authServerFetch";
import { errorText, isNetworkFailure } from "../http/networkFailure";
import { parseJson } from "../http/parseJson";
import { readAuthErrorBody } from "../http/serviceError";
import { emitAuthFailure } from "../telemetry/authFailures";
import { clearStoredTokens, readStoredRefreshToken, storeRefreshToken } from "./appCredentials";
import { withAuthLock } from "./authLock";
import {
  authState,
  clearAuthTokens,
  hasVerifiedJwt,
  holdVerifiedToken,
  isAccountUnreachable,
  type RefreshStatus,
} from "./authState";
import { endServiceSession } from "./endServiceSession";
import { decodeClaims, secondsLeft, TokenSchema } from "./jwt";
import { hasPlayerChanged, storePersistentIdFromJwt } from "./persistentId";

export const SignInReplySchema = z.object({
  jwt: TokenSchema,
  refreshToken: z.string().min(1).optional().catch(undefined),
});

/** Every sign-in to an account has to call this function. */
export async function signInWith(reply: z.infer<typeof SignInReplySchema>): Promise<void> {
  holdVerifiedToken(reply.jwt);
  storePersistentIdFromJwt(reply.jwt);
  if (reply.refreshToken) await storeRefreshToken(reply.refreshToken);
}

let refreshInFlight: Promise<RefreshStatus> | null = null;

/** Requests a new token of the account. Calls at the same time share one request. */
export function refreshAuthOnce(): Promise<RefreshStatus> {
  refreshInFlight ??= withAuthLock(refreshJwt).finally(() => {
    refreshInFlight = null;
  });
  return refreshInFlight;
}

/** Several parts of a starting page call `refreshAuth` one after the other. */
const guestCheckIntervalMs = 5000;
let lastGuestCheck: { time: number; changes: number } | null = null;

/** Like `refreshAuthOnce`, but sends no request if the player was a guest a moment ago. */
export async function refreshAuth(): Promise<void> {
  const age = Date.now() - (lastGuestCheck?.time ?? 0);
  if (lastGuestCheck?.changes === authState.changes && age < guestCheckIntervalMs) return;
  await refreshAuthOnce();
}

async function refreshJwt(): Promise<RefreshStatus> {
  let status: RefreshStatus;
  try {
    status = await requestRefresh();
  } catch (error) {
    const reason = errorText(error);
    console.warn("[Auth] refresh temporary failure", reason);
    if (!isNetworkFailure(error)) emitAuthFailure("refresh_failure", { error: reason });
    status = { status: "temporary_failure", reason };
  }
  if (status.status !== "ok" && holdsExpiredToken()) {
    // The player continues as a guest until the account can be reached.
    if (status.status === "temporary_failure") authState.verifiedToken = null;
    // The player has signed out in another tab.
    else await dropSession();
  }
  authState.lastRefreshStatus = status;
  const isGuest = status.status === "missing_refresh";
  lastGuestCheck = isGuest ? { time: Date.now(), changes: authState.changes } : null;
  return status;
}

function holdsExpiredToken(): boolean {
  const claims = authState.verifiedToken && decodeClaims(authState.verifiedToken);
  return claims ? secondsLeft(claims) <= 0 : false;
}

async function requestRefresh(): Promise<RefreshStatus> {
  // A refresh would sign this page in as another player.
  if (hasPlayerChanged()) return { status: "missing_refresh" };
  if (authState.isLogoutPending) {
    if (await endServiceSession("/auth/logout")) authState.isLogoutPending = false;
    return { status: "missing_refresh" };
  }
  const changes = authState.changes;
  const refreshToken = await readStoredRefreshToken();
  const response = await authServerFetch("/auth/refresh", {
    method: "POST",
    ...(refreshToken && jsonBody({ refreshToken })),
    timeoutMs: 15_000,
  });
  const error = response.ok ? null : await readAuthErrorBody(response);
  const body = response.status === 200 ? parseJson(await response.text()) : undefined;

  // The player has signed in or out during the request, so the response is outdated.
  if (changes !== authState.changes) {
    return authState.verifiedToken ? { status: "ok" } : { status: "missing_refresh" };
  }
  // Only the service itself can end a session. A 403 without its error code is from a proxy.
  if ((response.status === 401 || response.status === 403) && error) {
    return endSession(response.status, error.code, refreshToken !== null);
  }
  const reply = SignInReplySchema.safeParse(body);
  if (!reply.success) {
    const { status } = response;
    console.warn("[Auth] refresh temporary failure", status);
    emitAuthFailure("refresh_failure", { status });
    return {
      status: "temporary_failure",
      reason: status === 200 ? "invalid_body" : `http_${status}`,
    };
  }
  console.log("Refresh succeeded");
  await signInWith(reply.data);
  return { status: "ok" };
}

async function endSession(
  httpStatus: number,
  code: string,
  hadRefreshToken: boolean,
): Promise<RefreshStatus> {
  if (code === "no_refresh_token") {
    console.log("[Auth] refresh failed reason=no_refresh_token");
    if (hadRefreshToken) await dropSession();
    return { status: "missing_refresh" };
  }
  await dropSession();
  if (httpStatus === 403 && code === "account_disabled") {
    console.warn("[Auth] refresh failed reason=account_disabled");
    return { status: "account_disabled" };
  }
  console.warn("[Auth] refresh failed reason=revoked", code);
  return { status: "revoked", code };
}

/** Removes the tokens from the page and the phone app, and the account from all screens. */
export async function dropSession(): Promise<void> {
  const hadAccount = hasVerifiedJwt() || isAccountUnreachable();
  clearAuthTokens();
  await clearStoredTokens();
  if (hadAccount) dispatchDocumentEvent("userMeResponse", false);
}
