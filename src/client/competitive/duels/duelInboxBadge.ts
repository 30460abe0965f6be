/*
 * Counts the player's pending incoming duel challenges and announces the number as a
 * "duel-inbox-badge" event. After the poller is started, a page event, a visit to the account page
 * or the two-minute timer triggers a new count.
 */
import { fetchDuelInbox } from "../../api/services/duels";
import { getAccountSession } from "../../api/session/session";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { hasParityCapability } from "../../foundation/page/runtimeConfig";

const refreshMs = 120_000;

let isPolling = false;

/** Keeps the number of unanswered challenges in the menus up to date. */
export function startDuelInboxBadgePoller(): void {
  // The listeners and the timer are never removed, so a second call must not add them again.
  if (isPolling) return;
  isPolling = true;
  const refresh = () => void refreshDuelInboxBadge();
  for (const name of ["duel-inbox-updated", "session-recovered", "userMeResponse"] as const) {
    document.addEventListener(name, refresh);
  }
  window.addEventListener("showPage", ({ detail: pageId }) => {
    if (pageId !== "page-account") return;
    // The account page shows the challenges themselves.
    showCount(0);
    refresh();
  });
  setInterval(refresh, refreshMs);
}

export async function refreshDuelInboxBadge(): Promise<void> {
  if (!hasParityCapability("challengeDuels") || !(await getAccountSession())) {
    showCount(0);
    return;
  }
  const inbox = await fetchDuelInbox();
  // Without an inbox no event is sent, so the last announced count stays.
  if (inbox) showCount(inbox.incoming.filter(({ status }) => status === "pending").length);
}

function showCount(count: number): void {
  dispatchDocumentEvent("duel-inbox-badge", { count });
}
