/*
 * Shows the state of the map download in a single banner. The first text creates the element;
 * later calls find it by its id and replace its text.
 */
import { setStartupStatusText } from "../start/startupShell";

const bannerId = "app-map-download-banner";

/** Lies across the top of the phone app, above all pages. */
function getMapDownloadBanner(): HTMLElement {
  const existing = document.getElementById(bannerId);
  if (existing) return existing;
  const banner = document.createElement("div");
  banner.id = bannerId;
  banner.dir = "rtl";
  banner.className =
    "fixed inset-x-0 top-0 z-[50000] border-b border-white/10 bg-page/90 px-4 pt-[max(10px,env(safe-area-inset-top))] pb-2.5 text-center text-[13px] font-semibold text-ink-strong";
  banner.setAttribute("role", "status");
  // Screen readers announce each new text when they are idle, without interrupting.
  banner.setAttribute("aria-live", "polite");
  document.body.append(banner);
  return banner;
}

export function showMapDownloadBanner(text: string): void {
  setStartupStatusText(text);
  const banner = getMapDownloadBanner();
  banner.textContent = text;
  banner.hidden = false;
}

export function hideMapDownloadBanner(): void {
  // Looks the banner up directly, because `getMapDownloadBanner` would create one just to hide it.
  const banner = document.getElementById(bannerId);
  if (banner) banner.hidden = true;
}
