import { z } from "zod";
import { type UserMeResponse, UserMeResponseSchema } from "../../../protocol/services/account";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { abortAfter } from "../../foundation/timeLimit";
import { apiFetch, jsonBody } from "../http/apiFetch";
import { readErrorCode } from "../http/serviceError";
import { accountCache, clearUserMeCache, setUserMeCache } from "../session/accountCache";
import { accountFetch } from "../session/accountFetch";
import { getLastRefreshStatus, hasVerifiedJwt, isAccountUnreachable } from "../session/authState";
import { refreshAuthOnce } from "../session/refresh";
import { getAccountSession } from "../session/session";
import { logout } from "../signIn/logout";
import { ask, logFailure } from "./ask";

declare global {
  interface DocumentEventMap {
    /** Sent when the signed-in user is known or has changed. False for a guest. */
    userMeResponse: CustomEvent<UserMeResponse | false>;
  }
}

/** The signed-in user. False for a guest, and also if the service can't be reached. */
export async function getUserMe(): Promise<UserMeResponse | false> {
  const answer = await requestUserMe(false);
  return answer !== "unknown" && answer;
}

/** All screens share one response until the account changes. */
export async function getUserMeCached(): Promise<UserMeResponse | false> {
  accountCache.userMe ??= requestUserMe(false).then((answer) => {
    if (answer !== "unknown") return answer;
    // The next call sends a new request.
    if (accountCache.userMe === shared) accountCache.userMe = null;
    return false;
  });
  const shared = accountCache.userMe;
  const userMe = await shared;
  // If the account has changed during the request, this response may still have the old name.
  const isReplaced = accountCache.userMe !== null && accountCache.userMe !== shared;
  return isReplaced ? getUserMeCached() : userMe;
}

/** Null if the service can't be reached, because the player may still have an account. */
export async function getUserMeIfKnown(): Promise<UserMeResponse | false | null> {
  const userMe = await getUserMeCached();
  return userMe || (hasVerifiedJwt() || isAccountUnreachable() ? null : false);
}

/** Loads the user again, for example after a purchase, and updates every screen. */
export async function reloadUserMe(): Promise<UserMeResponse | false | null> {
  clearUserMeCache();
  const userMe = await getUserMeIfKnown();
  if (userMe !== null) dispatchDocumentEvent("userMeResponse", userMe);
  return userMe;
}

async function requestUserMe(isRepeat: boolean): Promise<UserMeResponse | false | "unknown"> {
  const session = await getAccountSession(!isRepeat);
  if (!session) return isAccountUnreachable() && "unknown";
  // Every screen waits for this request, so it needs a time limit in browsers, too.
  const signal = abortAfter(15_000);
  const headers = { Authorization: `Bearer ${session.jwt}` };
  const answer = await ask(UserMeResponseSchema, () => apiFetch("/users/@me", { headers, signal }));
  if (answer.ok) return answer.record;

  if (answer.reason === "invalid" && answer.error instanceof z.ZodError) {
    console.error("Invalid response", z.prettifyError(answer.error));
  } else {
    logFailure("getUserMe", answer);
  }
  if (answer.reason !== "status") return "unknown";
  const { response } = answer;
  if (response.status === 401) {
    clearUserMeCache();
    if (!isRepeat && (await refreshAuthOnce()).status === "ok") return requestUserMe(true);
    if (isSessionOver()) return signOut();
  }
  if (response.status === 403 && (await readErrorCode(response)) === "account_disabled") {
    return signOut();
  }
  return "unknown";
}

function isSessionOver(): boolean {
  const status = getLastRefreshStatus()?.status;
  if (status === "revoked" || status === "account_disabled") return true;
  return !hasVerifiedJwt() && status !== "temporary_failure" && status !== "missing_refresh";
}

async function signOut(): Promise<false> {
  await logout();
  return false;
}

export function hasLinkedAccount(userMe: UserMeResponse | false): boolean {
  return userMe !== false && Boolean(userMe.user.discord || userMe.user.phone || userMe.user.email);
}

export async function updateUserDisplayName(
  displayName: string,
): Promise<UserMeResponse | "display_name_taken" | "display_name_profane" | false> {
  clearUserMeCache();
  const answer = await ask(UserMeResponseSchema, () =>
    accountFetch("/users/@me/display-name", { method: "PUT", ...jsonBody({ displayName }) }),
  );
  if (answer.ok) {
    setUserMeCache(answer.record);
    return answer.record;
  }
  if (answer.reason === "invalid") {
    console.error("updateUserDisplayName: invalid response", answer.error);
    const userMe = await getUserMeCached();
    if (!userMe) console.error("updateUserDisplayName: refetched userMe still invalid");
    return userMe;
  }
  if (answer.reason === "status") {
    const { response } = answer;
    if (response.status === 409) return "display_name_taken";
    if (response.status === 400 && (await readErrorCode(response)) === "profane_display_name") {
      return "display_name_profane";
    }
  }
  logFailure("updateUserDisplayName", answer);
  return false;
}

export interface ProfilePrefs {
  featuredPatternFlare?: string;
  featuredFlagFlare?: string;
}

/** Chooses the pattern and the flag that the player's profile shows first. */
export async function updateProfilePrefs(prefs: ProfilePrefs): Promise<boolean> {
  const chosen = Object.fromEntries(Object.entries(prefs).filter(([, flare]) => flare));
  if (Object.keys(chosen).length === 0) return false;
  const answer = await ask(z.unknown(), () =>
    accountFetch("/users/@me/profile-prefs", { method: "PUT", ...jsonBody(chosen) }),
  );
  if (!answer.ok) logFailure("updateProfilePrefs", answer);
  return answer.ok;
}
