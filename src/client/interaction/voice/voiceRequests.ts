/*
 * Asks the API for the voice settings and for the token of a room, and turns each failure into a
 * reason instead of an exception. A token request passes through three layers: repeated tries, one
 * more try with a new JWT after status 401, and the request itself. Callers use
 * `isTemporaryVoiceFailure` to decide whether to go on trying.
 */
import { z } from "zod";
import { getApiBase } from "../../api/config/apiBase";
import { nativeHttpFetch } from "../../api/http/nativeHttpFetch";
import { retryWhile } from "../../api/services/retryWhile";
import { getVerifiedJwt } from "../../api/session/session";

/** What the page needs to join the room of the player's team. */
const VoiceTokenGrantSchema = z.object({
  url: z.string(),
  token: z.string(),
  /** In seconds since the epoch. */
  expiresAt: z.number(),
  iceServers: z
    .array(z.looseObject({ urls: z.union([z.string(), z.array(z.string())]) }))
    .optional(),
});
export type VoiceTokenGrant = z.infer<typeof VoiceTokenGrantSchema>;

/**
 * Serves both as a type and as the list of words accepted from the body of a 403 response, so a
 * new reason has to be added just here.
 */
const voiceDenialReasons = [
  "not_in_game",
  "game_not_started",
  "game_ended",
  "not_team_mode",
  "tier_not_enabled",
  "no_team_assignment",
  "not_eligible",
] as const;

export type VoiceFailure =
  | (typeof voiceDenialReasons)[number]
  | "network"
  | "unauthorized"
  | "not_enabled"
  | "session_expired"
  | "session_not_found"
  | "verified_required";

export type VoiceTokenResult =
  { ok: true; data: VoiceTokenGrant } | { ok: false; reason: VoiceFailure };

/**
 * Decides more than the retries of one request: `VoiceService` also uses it to go on with
 * automatic joining and with renewals. A lasting reason in this set would keep the renewals
 * running until the match ends.
 */
const retryableVoiceReasons: ReadonlySet<VoiceFailure> = new Set([
  "no_team_assignment",
  "game_not_started",
  "not_in_game",
  "network",
  "session_not_found",
  "session_expired",
]);

const retryWaitsMs = [2000, 2000, 2000, 2000];

/** Whether the same request may succeed a little later. */
export function isTemporaryVoiceFailure(reason: VoiceFailure): boolean {
  return retryableVoiceReasons.has(reason);
}

export function fetchVoiceTokenWithRetry(gameId: string): Promise<VoiceTokenResult> {
  return retryWhile(
    (result) => !result.ok && isTemporaryVoiceFailure(result.reason),
    retryWaitsMs,
    () => fetchVoiceTokenWithReauth(gameId),
  );
}

async function fetchVoiceTokenWithReauth(gameId: string): Promise<VoiceTokenResult> {
  const jwt = await getVerifiedJwt();
  if (!jwt) return refuse("verified_required");
  const result = await fetchVoiceToken(gameId, jwt);
  // Only an expired session gets a second request, and just one. If that is refused too, its
  // result is returned as it is.
  if (result.ok || result.reason !== "session_expired") return result;
  const renewed = await getVerifiedJwt();
  return renewed ? fetchVoiceToken(gameId, renewed) : refuse("verified_required");
}

async function fetchVoiceToken(gameId: string, jwt: string): Promise<VoiceTokenResult> {
  try {
    const response = await nativeHttpFetch(`${getApiBase()}/voice/token`, {
      method: "POST",
      headers: { Authorization: `Bearer ${jwt}`, "Content-Type": "application/json" },
      body: JSON.stringify({ gameId }),
    });
    // A response that isn't valid JSON or doesn't fit the schema throws here and so counts as
    // "network", which is temporary.
    if (response.ok) return { ok: true, data: VoiceTokenGrantSchema.parse(await response.json()) };
    // If the body can't be read, the status still counts: a 501 stays "not_enabled" and doesn't
    // become "network".
    const body = await response.text().catch(() => "");
    return refuse(mapVoiceTokenFailure(response.status, body));
  } catch {
    return refuse("network");
  }
}

/** For status 403, the body contains the reason. */
export function mapVoiceTokenFailure(status: number, body: string): VoiceFailure {
  // Apart from the phrase about verified accounts, the whole body must match. " Game_Ended "
  // becomes "game_ended", but "error: game_ended" becomes "not_eligible".
  const text = body.trim().toLowerCase();
  switch (status) {
    case 501:
      return "not_enabled";
    case 401:
      return "session_expired";
    case 404:
      return "session_not_found";
    case 403:
      if (text.includes("verified account required")) return "verified_required";
      return voiceDenialReasons.find((reason) => reason === text) ?? "not_eligible";
    default:
      return "network";
  }
}

/**
 * Tolerates odd values instead of failing: only a real `true` enables voice chat, so "true" or 1
 * turns it off, and `tiers` that isn't an array becomes an empty list. The entries stay unchecked,
 * and `VoiceService` just looks up the tiers it knows.
 */
const VoiceConfigSchema = z.object({
  enabled: z.unknown().transform((value) => value === true),
  tiers: z.array(z.unknown()).catch([]),
});

export type VoiceConfigResult =
  | { ok: true; enabled: boolean; tiers: readonly unknown[] }
  | { ok: false; reason: "network" | "unauthorized" | "not_enabled" };

/** Loads the types of public lobbies that have voice chat on this server. */
export async function fetchVoiceConfig(): Promise<VoiceConfigResult> {
  try {
    const jwt = await getVerifiedJwt();
    if (!jwt) return { ok: false, reason: "unauthorized" };
    const headers = { Authorization: `Bearer ${jwt}` };
    const response = await nativeHttpFetch(`${getApiBase()}/voice/config`, { headers });
    if (response.ok) return { ok: true, ...VoiceConfigSchema.parse(await response.json()) };
    // Kept apart from the other failures, because `VoiceService` turns voice chat off for this
    // reason alone.
    if (response.status === 501) return { ok: false, reason: "not_enabled" };
    return { ok: false, reason: response.status === 401 ? "unauthorized" : "network" };
  } catch {
    return { ok: false, reason: "network" };
  }
}

function refuse(reason: VoiceFailure): { ok: false; reason: VoiceFailure } {
  return { ok: false, reason };
}
