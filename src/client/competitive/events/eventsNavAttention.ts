/*
 * Asks for the active event once a minute and passes the result on as a document event. A check
 * also runs at the start and whenever the tab becomes visible again. Opening the events page turns
 * the highlight off without a request, but the next check can turn it on again.
 */
import { fetchActiveEvent } from "../../api/services/events";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { isSelfHostFeatureOff } from "../../foundation/page/runtimeConfig";

const EVENTS_NAV_ATTENTION_POLL_MS = 60_000;

let isPolling = false;

/** Regularly tells the menus whether an event is running or announced. */
export function startEventsNavAttentionPoller(): void {
  // A second start would add another timer and more listeners, and nothing here removes them.
  if (isPolling || typeof document === "undefined") return;
  isPolling = true;
  const check = () => void checkEventsNavAttention();
  check();
  setInterval(check, EVENTS_NAV_ATTENTION_POLL_MS);
  document.addEventListener("visibilitychange", () => {
    if (document.visibilityState === "visible") check();
  });
  window.addEventListener("showPage", ({ detail }) => {
    if (detail === "page-events") dispatchEventsNavAttention(false);
  });
}

export async function checkEventsNavAttention(): Promise<void> {
  // False means there is no reply, either because the feature is off and no request is made or
  // because the request failed. Both are announced as inactive.
  const reply = !isSelfHostFeatureOff("events") && (await fetchActiveEvent());
  dispatchEventsNavAttention(reply !== false && Boolean(reply.event ?? reply.scheduled));
}

function dispatchEventsNavAttention(active: boolean): void {
  dispatchDocumentEvent("events-nav-attention", { active });
}
