/*
 * Chooses the token with which a player joins or rejoins a game. A join takes the account's token,
 * or else a guest's. A rejoin starts from the identity of the earlier session: it requests a token
 * of the same level and accepts it only if its id matches. Failures of a rejoin are returned as
 * reasons, while a failed join throws.
 */
import { isNetworkFailure } from "../http/networkFailure";
import type { PlaySessionIdentity } from "../routing/gameSessionPins";
import { getLastRefreshStatus } from "./authState";
import { GuestTokenError, getGuestToken } from "./guest";
import { decodeClaims } from "./jwt";
import { getPersistentId } from "./persistentId";
import { getAccountSession, getVerifiedAuth } from "./session";

export type RejoinToken =
  | { ok: true; token: string; authLevel: PlaySessionIdentity["authLevel"] }
  | {
      ok: false;
      reason:
        | "session_expired"
        | "identity_changed"
        /** The player can still rejoin with a later try. */
        | "temporary_network"
        | "guest_session_required";
    };

/** The token of the account, or else of a guest. Throws if the service gives neither. */
export async function getGameJoinToken(): Promise<string> {
  const session = await getAccountSession();
  return session ? session.jwt : getGuestToken();
}

/**
 * A token without a level, or one that can't be decoded, counts as "verified".
 */
export function getPlaySessionIdentity(token: string): PlaySessionIdentity {
  return {
    persistentId: getPersistentId(),
    authLevel: decodeClaims(token)?.auth_level ?? "verified",
  };
}

export async function getRejoinToken(identity: PlaySessionIdentity): Promise<RejoinToken> {
  if (identity.authLevel === "guest") return getGuestRejoinToken(identity.persistentId);
  // An account's player never falls back to a guest token here, because a guest would rejoin as
  // somebody else.
  const session = await getVerifiedAuth();
  if (session) return rejoinToken(session.jwt, "verified", identity.persistentId);
  const isTemporary = getLastRefreshStatus()?.status === "temporary_failure";
  return { ok: false, reason: isTemporary ? "temporary_network" : "session_expired" };
}

export async function getGuestRejoinToken(persistentId: string): Promise<RejoinToken> {
  try {
    return rejoinToken(await getGuestToken(), "guest", persistentId);
  } catch (error) {
    // A 503 is worth another try, a 403 is not. A successful response without a usable token has
    // status 200 and so isn't temporary either.
    const isTemporary =
      error instanceof GuestTokenError ? error.status >= 500 : isNetworkFailure(error);
    return { ok: false, reason: isTemporary ? "temporary_network" : "guest_session_required" };
  }
}

function rejoinToken(
  token: string,
  authLevel: PlaySessionIdentity["authLevel"],
  persistentId: string,
): RejoinToken {
  const tokenId = decodeClaims(token)?.sub ?? getPersistentId();
  return tokenId === persistentId
    ? { ok: true, token, authLevel }
    : { ok: false, reason: "identity_changed" };
}
