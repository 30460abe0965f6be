/*
 * Gets tokens for guests and keeps the current one in `authState.guestToken`. The held token is
 * used as long as it passes `verifyJwt` and lasts long enough; otherwise a new one is requested,
 * and calls at the same time share that request. `loginAsGuest` builds on this, turns errors into
 * codes and announces the session to the page.
 */
import { z } from "zod";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { jsonBody } from "../http/apiFetch";
import { authServerFetch } from "../http/authServerFetch";
import { errorText, isNetworkFailure } from "../http/networkFailure";
import { clearUserMeCache } from "./accountCache";
import { storeGuestToken } from "./appCredentials";
import { authState } from "./authState";
import { secondsLeft, TokenSchema } from "./jwt";
import { getStoredPersistentId } from "./persistentId";
import { verifyJwt } from "./session";

/** A guest's token is replaced if it expires in less than this time. */
export const guestRenewalSeconds = 60;

const GuestReplySchema = z.object({ jwt: TokenSchema });

/** The service has responded without a token. */
export class GuestTokenError extends Error {
  /**
   * Status 200 stands for any successful response whose body held no valid token.
   */
  constructor(readonly status: number) {
    super(status === 200 ? "Failed to get guest token" : `Failed to get guest token (${status})`);
  }
}

let mintInFlight: Promise<string> | null = null;

/** Throws if the service gives no token. */
export async function getGuestToken(): Promise<string> {
  const session = authState.guestToken !== null && (await verifyJwt(authState.guestToken));
  // With 61 seconds left the held token is returned, with 60 it is replaced.
  if (session && secondsLeft(session.claims) > guestRenewalSeconds) return session.jwt;
  mintInFlight ??= mintGuestToken().finally(() => {
    mintInFlight = null;
  });
  return mintInFlight;
}

async function mintGuestToken(): Promise<string> {
  // Copied before the request, to be compared once the response is here.
  const changes = authState.changes;
  const response = await authServerFetch("/auth/guest/token", {
    method: "POST",
    ...jsonBody({ persistentId: getStoredPersistentId() }),
    timeoutMs: 15_000,
  });
  if (!response.ok) throw new GuestTokenError(response.status);
  const reply = GuestReplySchema.safeParse(await response.json().catch(() => null));
  if (!reply.success) throw new GuestTokenError(200);
  const { jwt } = reply.data;
  // If the player has signed in or out during the request, the token is not kept.
  if (changes === authState.changes) {
    // `changes` stays the same, since it counts only sign-ins and sign-outs. The caller gets the
    // token even when it isn't kept.
    authState.guestToken = jwt;
    await storeGuestToken(jwt);
  }
  return jwt;
}

export type GuestLogin =
  { ok: true } | { ok: false; code: "network" | "unavailable" | "unknown"; message: string };

export async function loginAsGuest(): Promise<GuestLogin> {
  try {
    await getGuestToken();
  } catch (error) {
    console.error("Guest login failed:", error);
    return { ok: false, code: guestLoginCode(error), message: errorText(error) };
  }
  // Responses cached before this point may have been requested without the guest's token.
  clearUserMeCache();
  dispatchDocumentEvent("auth-session-ready", { source: "guest-login" });
  return { ok: true };
}

function guestLoginCode(error: unknown): "network" | "unavailable" | "unknown" {
  // The service has responded in this case, so it isn't a network failure.
  if (error instanceof GuestTokenError) return "unavailable";
  return isNetworkFailure(error) ? "network" : "unknown";
}
