/*
 * Sends telemetry about the steps of joining a match, without letting a problem disturb the join.
 * The exported function drops events that follow the last report too closely, and `post` builds
 * and sends the request for the others. The only state is the time of the last report, and a
 * failed request isn't repeated.
 */
import { getApiBase } from "../../api/config/apiBase";
import { appClientHeaders, jsonBody } from "../../api/http/apiFetch";
import { lastActiveDeploymentSlot } from "../../api/routing/deploymentSlot";
import { getRuntimeAuthConfig, isAppMode } from "../../foundation/page/runtimeConfig";
import { abortAfter } from "../../foundation/timeLimit";

/** The steps of joining a match, which are reported to the services. */
export type JoinFunnelEvent =
  | "feed_received"
  | "card_tapped"
  | "preflight"
  | "slot_selected"
  | "socket_open"
  | "join_sent"
  | "identity_acknowledged"
  | "prestart"
  | "start"
  | "terminal_failure"
  | "reconnect"
  | "abandonment";

export interface JoinFunnelFields {
  joinAttemptId?: string;
  source?: string;
  slot?: string | null;
  worker?: string;
  outcome?: string;
}

const minIntervalMs = 250;
const timeoutMs = 2500;

let lastReportAt = Number.NEGATIVE_INFINITY;

/** Never throws, and doesn't wait. Reports every failure, but other events only now and then. */
export function reportJoinFunnel(event: JoinFunnelEvent, fields: JoinFunnelFields = {}): void {
  const now = Date.now();
  // After a report at 1000 ms, an event at 1249 is dropped and one at 1250 is sent. A terminal
  // failure skips this check but still sets the time, so it holds back the events after it.
  if (event !== "terminal_failure" && now - lastReportAt < minIntervalMs) return;
  lastReportAt = now;
  post(event, fields).catch(() => {});
}

/**
 * Because this is async, even an exception while the body is built becomes a rejection, which the
 * caller's `catch` discards.
 */
async function post(event: JoinFunnelEvent, fields: JoinFunnelFields): Promise<void> {
  const { headers, body } = jsonBody({
    event,
    joinAttemptId: fields.joinAttemptId?.slice(0, 80),
    source: fields.source?.slice(0, 40),
    slot: fields.slot ?? lastActiveDeploymentSlot() ?? undefined,
    worker: fields.worker?.slice(0, 16),
    outcome: fields.outcome?.slice(0, 64),
    platform: isAppMode() ? "android" : "web",
    flavor: getRuntimeAuthConfig()?.apkPaymentChannel ?? "web",
    version: navigator.userAgent?.slice(0, 80) || "unknown",
  });
  await fetch(`${getApiBase()}/telemetry/join-funnel`, {
    method: "POST",
    headers: { ...headers, ...appClientHeaders() },
    body,
    signal: abortAfter(timeoutMs),
  });
}
