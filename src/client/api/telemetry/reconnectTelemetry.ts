/*
 * Turns connection events into reports: a console line, a window event for this page and, for
 * listed events, a POST to the services. Before sending, a report passes a limiter whose counters
 * are shared by all callers, then a builder that shortens texts and adds build, platform and slot.
 * Errors while building the report or starting the request are swallowed, so a caller gets no sign
 * of them.
 */
import { dispatchWindowEvent } from "../../foundation/page/pageEvents";
import {
  runtimeActiveDeploymentSlot,
  runtimeDeploymentSlot,
} from "../../foundation/page/runtimeConfig";
import { getApiBase } from "../config/apiBase";
import { appClientHeaders, jsonBody } from "../http/apiFetch";
import { lastActiveDeploymentSlot } from "../routing/deploymentSlot";
import { clientInfoFields } from "./clientInfo";

/**
 * Serves as both the type and the runtime filter. An event missing here still reaches the console
 * and the page, but is not sent.
 */
export const RECONNECT_TELEMETRY_EVENTS = [
  "reconnect_start",
  "reconnect_success",
  "reconnect_failure",
  "rejoin_token_acquired",
  "identity_mismatch_prevented",
  "in_game_auth_issue",
  "slot_routing",
  "websocket_close",
  "site_failover",
  "site_failover_rejoin",
  "reconnect_rate_limited",
  "update_required",
  "budget_exhausted",
] as const;
export type ReconnectTelemetryType = (typeof RECONNECT_TELEMETRY_EVENTS)[number];

/**
 * Extra details are allowed, but they stay on this page, because the report for the services picks
 * its fields by name.
 */
export interface ReconnectTelemetryFields {
  gameID?: string;
  slot?: string | null;
  worker?: string;
  closeCode?: number;
  reason?: string;
  attempt?: number;
  lastTurn?: number;
  chunkSeq?: number;
  chunkStatus?: string;
  [detail: string]: unknown;
}

declare global {
  interface WindowEventMap {
    "reconnect-telemetry": CustomEvent<ReconnectTelemetryFields & { type: string }>;
  }
}

/** Reports to the console and to this page. Known events are also sent to the services. */
export function emitReconnectTelemetry(type: string, fields: ReconnectTelemetryFields = {}): void {
  const report = { type, ...fields };
  console.info(`[AuthTelemetry] ${type}`, report);
  dispatchWindowEvent("reconnect-telemetry", report);
  sendReconnectTelemetry(type, fields);
}

/** Never throws, and doesn't wait for a response. */
export function sendReconnectTelemetry(type: string, fields: ReconnectTelemetryFields = {}): void {
  const event = RECONNECT_TELEMETRY_EVENTS.find((known) => known === type);
  // The order matters: an unlisted event returns before the limiter runs, so it takes no place in
  // the window.
  if (!event || !isDueForReport(event, fields.gameID ?? "")) return;
  try {
    post(`${getApiBase()}/telemetry/reconnect`, reconnectReport(event, fields));
  } catch {
    // The address of the services is not known yet.
  }
}

function post(url: string, report: object): void {
  const { headers, body } = jsonBody(report);
  const request = { method: "POST", headers: { ...headers, ...appClientHeaders() }, body };
  // With keepalive the request can outlive the page. If fetch rejects, the beacon tries once more
  // with the same body but without the headers. An error status does not reject, so it causes no
  // second try.
  fetch(url, { ...request, keepalive: true }).catch(() => navigator.sendBeacon?.(url, body));
}

const repeatMs = 2000;
const windowMs = 10_000;
const maxInWindow = 8;

/**
 * Both hold accepted reports: the map has the latest time for each event and game, the array the
 * times of all of them together.
 */
const lastReports = new Map<string, number>();
let recentReports: number[] = [];

/** Limits the reports of an unstable connection. Other reports never delay those of a failure. */
function isDueForReport(type: ReconnectTelemetryType, gameID: string): boolean {
  const now = Date.now();
  const key = `${type}:${gameID.slice(0, 16)}`;
  // A refused report leaves the stored time alone, so steady repeats still get through. Of reports
  // at 0, 1500 and 2100 ms, the first and the third pass.
  if (now - (lastReports.get(key) ?? Number.NEGATIVE_INFINITY) < repeatMs) return false;
  recentReports = recentReports.filter((at) => now - at <= windowMs);
  // A failure may exceed the limit, but it is still counted below and was still subject to the
  // repeat check above.
  if (recentReports.length >= maxInWindow && type !== "reconnect_failure") return false;

  recentReports.push(now);
  lastReports.set(key, now);
  // Cleaning up waits until the map has grown. Entries older than the window can go, since the
  // repeat check looks back just 2 seconds.
  if (lastReports.size > 64) {
    for (const [key, at] of lastReports) if (now - at > windowMs) lastReports.delete(key);
  }
  return true;
}

/** Undefined fields are left out of the JSON. */
function reconnectReport(event: ReconnectTelemetryType, fields: ReconnectTelemetryFields) {
  const { protocolVersion, clientVersion, platform, flavor } = clientInfoFields();
  return {
    event,
    gameId: truncate(fields.gameID, 16),
    slot:
      truncate(fields.slot, 8) ??
      lastActiveDeploymentSlot() ??
      runtimeActiveDeploymentSlot() ??
      runtimeDeploymentSlot() ??
      undefined,
    worker: truncate(fields.worker, 8),
    protocolVersion,
    clientVersion,
    platform,
    flavor,
    closeCode: fields.closeCode,
    reasonClass: truncate(fields.reason, 48)
      ?.replace(/[^a-z\d_]/gi, "_")
      .toLowerCase(),
    reconnectAttempt: fields.attempt,
    lastAppliedTurn: fields.lastTurn,
    chunkSequence: fields.chunkSeq,
    chunkStatus: truncate(fields.chunkStatus, 32),
    appVisibility: visibility(),
    reason: truncate(fields.reason, 80),
  };
}

function truncate(text: string | null | undefined, length: number): string | undefined {
  // An empty text becomes undefined too, so an empty slot falls through to the next source.
  return text ? text.slice(0, length) : undefined;
}

function visibility(): "visible" | "hidden" | "unknown" {
  return typeof document === "undefined" ? "unknown" : (document.visibilityState ?? "unknown");
}
