import { fetchDuelInbox } from "../../api/services/duels";
import { getAccountSession } from "../../api/session/session";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { hasParityCapability } from "../../foundation/page/runtimeConfig";

const refreshMs = 120_000;

let isPolling = false;

/** Tells the menus, for the whole run, how many challenges wait for an answer. */
export function startDuelInboxBadgePoller(): void {
  if (isPolling) return;
  isPolling = true;
  const refresh = () => void refreshDuelInboxBadge();
  for (const name of ["duel-inbox-updated", "session-recovered", "userMeResponse"] as const) {
    document.addEventListener(name, refresh);
  }
  window.addEventListener("showPage", ({ detail: pageId }) => {
    if (pageId !== "page-account") return;
    // The player sees them there.
    show(0);
    refresh();
  });
  setInterval(refresh, refreshMs);
}

export async function refreshDuelInboxBadge(): Promise<void> {
  if (!hasParityCapability("challengeDuels") || !(await getAccountSession())) {
    show(0);
    return;
  }
  const inbox = await fetchDuelInbox();
  if (inbox) show(inbox.incoming.filter(({ status }) => status === "pending").length);
}

function show(count: number): void {
  dispatchDocumentEvent("duel-inbox-badge", { count });
}
