/*
 * Reports another player's name for moderation, by public ID or, for a game, by game ID and client
 * ID. Both ways need an account session and end with "no_auth" before any report is sent if there
 * is none. They then post JSON through one helper that hands back just the HTTP status, and a
 * shared table turns that status into a result. Network failures aren't caught here, so they reach
 * the caller as exceptions.
 */
import { pageOrigin } from "../../foundation/page/pageOrigin";
import { getApiBase } from "../config/apiBase";
import { loadServerConfig } from "../config/loadServerConfig";
import { jsonBody } from "../http/apiFetch";
import { workerApiUrl } from "../routing/serviceUrls";
import { getAccountSession } from "../session/session";

export type NameReportResult = "ok" | "no_auth" | "rate_limited" | "duplicate" | "error";

export interface DisplayNameReport {
  targetPublicId: string;
  /** The screen on which the name was seen. */
  surface: string;
  reportedDisplayName: string;
  reason: string;
  details?: string;
}

/** Throws if the report can't be sent, so that the player can try again. */
export async function reportDisplayName(report: DisplayNameReport): Promise<NameReportResult> {
  const session = await getAccountSession();
  if (!session) return "no_auth";
  // Picking the fields by name keeps other properties of the object out of the request. Without
  // details, an empty string is sent.
  const { targetPublicId, surface, reportedDisplayName, reason, details = "" } = report;
  const body = { targetPublicId, surface, reportedDisplayName, reason, details };
  const status = await send(`${getApiBase()}/moderation/name-reports`, session.jwt, body);
  return results.get(status) ?? "error";
}

export interface InGameNameReport {
  gameId: string;
  targetClientId: string;
  reportedDisplayName: string;
  reason: string;
  details?: string;
}

/** The game's server finds the player's account. Throws if the report can't be sent. */
export async function reportInGameName(
  report: InGameNameReport,
): Promise<NameReportResult | "not_found"> {
  const session = await getAccountSession();
  if (!session) return "no_auth";
  const { gameId, targetClientId, reportedDisplayName, reason, details = "" } = report;
  const body = { gameId, targetClientId, reportedDisplayName, reason, details };
  const url = workerApiUrl(await loadServerConfig(), gameId, "/moderation/name-report");
  // A relative URL is resolved against the page's origin, while an absolute one keeps its own
  // host.
  const status = await send(new URL(url, pageOrigin()).href, session.jwt, body);
  // 404 is checked before the table, which would turn it into "error", as it does with 500.
  return status === 404 ? "not_found" : (results.get(status) ?? "error");
}

const results = new Map<number, NameReportResult>([
  [200, "ok"],
  [409, "duplicate"],
  [429, "rate_limited"],
]);

async function send(url: string, jwt: string, report: object): Promise<number> {
  const { headers, body } = jsonBody(report);
  const response = await fetch(url, {
    method: "POST",
    headers: { ...headers, Authorization: `Bearer ${jwt}` },
    body,
  });
  return response.status;
}
