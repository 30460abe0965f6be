import type { ParityCapability } from "../../../protocol/site/runtimeAuthConfig";
import { dispatchWindowEvent } from "../../foundation/page/pageEvents";
import { isAppMode, isSelfHostFeatureOff } from "../../foundation/page/runtimeConfig";
import { showMessage } from "../../foundation/page/showMessage";
import { translate } from "../../foundation/text/translate";
import { loadElement } from "../loadElements";
import { initAppPlatform } from "../phone/appPlatform";
import { runAppLifecycleHook, setBackButtonHandler } from "../phone/lifecycle";
import { closeSidebarMenu } from "./drawer";
import { pickInstallPage } from "./installPages";
import { goBackOnPage, installBackgroundClose } from "./leavePage";
import { rememberPage } from "./pageHistory";
import { type RoutedPage, shownPage } from "./RoutedPage";

/** Pages that some servers have nothing for. */
const gates: Partial<Record<string, { capability: ParityCapability; refusal: string }>> = {
  "page-leaderboard": {
    capability: "leaderboards",
    refusal: "self_host_ui.leaderboard_unavailable",
  },
  "page-events": { capability: "events", refusal: "self_host_ui.events_unavailable" },
  "page-ranked": { capability: "rankedMatchmaking", refusal: "self_host_ui.ranked_unavailable" },
};

export function installPageRouter(): void {
  window.showPage = showPage;
  document.addEventListener("click", followMenuItem);
  installBackgroundClose();
  showPage(pickInstallPage() ?? "page-play");
  runAppLifecycleHook();
  if (isAppMode()) {
    initAppPlatform();
    setBackButtonHandler(goBackOnPage);
  }
}

function showPage(pageId: string): void {
  const gate = gates[pageId];
  if (gate && isSelfHostFeatureOff(gate.capability)) {
    showMessage(translate(gate.refusal), "yellow", 6000);
    return;
  }
  const page = document.getElementById(pageId);
  if (!page) return;

  window.currentPageId = pageId;
  rememberPage(pageId);
  closeSidebarMenu();
  hidePage(shownPage(), pageId);
  document.getElementById("page-play")?.classList.toggle("hidden", pageId !== "page-play");
  if (pageId !== "page-play") void openPage(page);
  for (const item of document.querySelectorAll<HTMLElement>(".nav-menu-item")) {
    item.classList.toggle("active", item.dataset.page === pageId);
  }
  dispatchWindowEvent("showPage", pageId);
}

function hidePage(page: RoutedPage | null, nextPageId: string): void {
  if (!page) return;
  if (page.id !== nextPageId) {
    try {
      page.close?.({ restorePlayPage: false });
    } catch (error) {
      // Whoever wants to go on must not be held up by it.
      console.warn(`Closing ${page.id} failed`, error);
    }
  }
  page.classList.add("hidden");
  page.classList.remove("block");
}

/** The code of a page may still have to come. Until then its place is empty. */
async function openPage(page: RoutedPage): Promise<void> {
  page.classList.remove("hidden");
  if (page.classList.contains("page-content")) page.classList.add("block");
  if (!page.hasAttribute("inline")) return;
  try {
    if (!customElements.get(page.localName)) await loadElement(page.localName);
  } catch (error) {
    console.error(`Loading ${page.id} failed`, error);
    showMessage(translate("app_startup.error_hint"));
    if (window.currentPageId === page.id) showPage("page-play");
    return;
  }
  if (window.currentPageId === page.id) page.open?.();
}

/** Menus are made of elements that name the page that they lead to. */
async function followMenuItem({ target }: MouseEvent): Promise<void> {
  const item = (target as Element).closest<HTMLElement>(".nav-menu-item[data-page]");
  const { page: pageId, storeTab } = item?.dataset ?? {};
  if (!pageId) return;
  showPage(pageId);
  if (pageId !== "page-item-store" || (storeTab !== "skins" && storeTab !== "flags")) return;
  await loadElement("territory-patterns-modal");
  document.querySelector<RoutedPage>("#page-item-store")?.open?.({ storeTab });
}
