/*
 * Switches between the pages of the site and loads the code of a page when it is first needed.
 * Clicks on menu items, calls through `window.showPage` and the start of the site all end in
 * `showPage`, which hides the old page, reveals the new one and tells the rest of the site.
 * `window.currentPageId` holds the latest choice. Loading takes time, so `openPage` compares its
 * page with that id before it acts on the result.
 */
import { findElement } from "../../foundation/page/findElement";
import { dispatchWindowEvent } from "../../foundation/page/pageEvents";
import { isAppMode, isSelfHostFeatureOff } from "../../foundation/page/runtimeConfig";
import { showMessage } from "../../foundation/page/showMessage";
import { translate } from "../../foundation/text/translate";
import { loadElement } from "../loadElements";
import { type PageTag, pages, tagOfPage } from "../pages";
import { initAppPlatform } from "../phone/appPlatform";
import { runAppLifecycleHook, setBackButtonHandler } from "../phone/lifecycle";
import { closeSidebarMenu } from "./drawer";
import { pickInstallPage } from "./installPages";
import { goBackOnPage, installBackgroundClose, mayOpenPage } from "./leavePage";
import { rememberMenu, rememberPage } from "./pageHistory";
import { type RoutedPage, shownPage } from "./RoutedPage";

export function installPageRouter(): void {
  window.showPage = showPage;
  document.addEventListener("click", followMenuItem);
  addEventListener("menu-toggled", rememberMenu);
  installBackgroundClose();
  // Null from `pickInstallPage` means that the site starts with the home screen.
  showPage(pickInstallPage() ?? "page-play");
  runAppLifecycleHook();
  if (isAppMode()) {
    initAppPlatform();
    // `goBackOnPage` returns false when it found nothing to close, which leaves the back button to
    // the phone app.
    setBackButtonHandler(goBackOnPage);
  }
}

function showPage(pageId: string): void {
  const tag = tagOfPage(pageId);
  const needs = tag && pages[tag].needs;
  // A refused page changes nothing: the page on screen stays, and neither the id nor the history
  // is touched.
  if (needs && isSelfHostFeatureOff(needs.capability)) {
    showMessage(translate(needs.refusal), "yellow", 6000);
    return;
  }
  const page = document.getElementById(pageId);
  if (!page) return;

  // Must be set before `openPage` runs, which gives up on a page that is no longer the current
  // one.
  window.currentPageId = pageId;
  rememberPage(pageId);
  closeSidebarMenu();
  hidePage(shownPage(), pageId);
  document.getElementById("page-play")?.classList.toggle("hidden", pageId !== "page-play");
  // The home screen has no tag. The toggle above is all that it needs.
  if (tag) void openPage(page, tag);
  for (const item of document.querySelectorAll<HTMLElement>(".nav-menu-item")) {
    item.classList.toggle("active", item.dataset.page === pageId);
  }
  dispatchWindowEvent("showPage", pageId);
}

function hidePage(page: RoutedPage | null, nextPageId: string): void {
  if (!page) return;
  // Opening the page that is already shown hides it for a moment but doesn't close it. `openPage`
  // then reveals it again.
  if (page.id !== nextPageId) {
    try {
      page.close?.({ restorePlayPage: false });
    } catch (error) {
      // The next page must open even so.
      console.warn(`Closing ${page.id} failed`, error);
    }
  }
  page.classList.add("hidden");
  page.classList.remove("block");
}

/** Loads the code of the page first, if needed. Until then the page is empty. */
async function openPage(page: RoutedPage, tag: PageTag): Promise<void> {
  page.classList.remove("hidden");
  page.classList.add("block");
  try {
    if (!customElements.get(tag)) await loadElement(tag);
  } catch (error) {
    console.error(`Loading ${page.id} failed`, error);
    showMessage(translate("app_startup.error_hint"));
    // Return to the home screen only if the player still waits for this page, not if another one
    // was opened meanwhile.
    if (window.currentPageId === page.id) showPage("page-play");
    return;
  }
  // If a player opens page A and then page B while A is loading, A is not opened when its code
  // arrives.
  if (window.currentPageId === page.id) page.open?.();
}

/** Menu items name the page that they open in `data-page`. */
async function followMenuItem({ target }: MouseEvent): Promise<void> {
  const item = (target as Element).closest<HTMLElement>(".nav-menu-item[data-page]");
  const { page: pageId, storeTab } = item?.dataset ?? {};
  if (!pageId || !mayOpenPage(pageId)) return;
  showPage(pageId);
  // Only these two tabs are passed on. For them, the store is opened once more with the tab, after
  // its code has loaded, since `open` doesn't exist on the element before.
  if (pageId !== "page-item-store" || (storeTab !== "skins" && storeTab !== "flags")) return;
  await loadElement("territory-patterns-modal");
  await findElement("territory-patterns-modal")?.open({ storeTab });
}
