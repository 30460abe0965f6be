import { LitElement } from "lit";

/** The attributes that `data-i18n-title` and its like fill. */
const markedAttributes = ["title", "alt", "aria-label", "placeholder"];

/** Whatever shows texts of its own, and so has to render again. */
const TRANSLATED_ELEMENT_TAGS = [
  "copy-button",
  "single-player-modal",
  "host-lobby-modal",
  "join-lobby-modal",
  "emoji-table",
  "leader-board",
  "leaderboard-tabs",
  "leaderboard-player-list",
  "build-menu",
  "win-modal",
  "game-starting-modal",
  "top-bar",
  "player-panel",
  "replay-panel",
  "help-modal",
  "privacy-policy-modal",
  "settings-modal",
  "username-input",
  "game-mode-selector",
  "user-setting",
  "keybind-settings",
  "offline-map-settings",
  "o-modal",
  "o-button",
  "territory-patterns-modal",
  "pattern-input",
  "pattern-button",
  "fluent-slider",
  "announcement-modal",
  "news-modal",
  "news-button",
  "account-modal",
  "add-balance-modal",
  "leaderboard-modal",
  "event-board-modal",
  "event-board-hero",
  "event-board-top-rewards",
  "event-board-your-progress",
  "event-board-scoring",
  "event-board-leaderboard-preview",
  "event-board-play-cta",
  "event-board-footer",
  "event-board-section-title",
  "event-leaderboard-list",
  "flag-input-modal",
  "flag-input",
  "matchmaking-button",
  "token-login",
  "page-footer",
  "android-download-page",
  "ios-install-page",
  "orientation-rotate-overlay",
  "voice-ptt-panel",
  "voice-consent-modal",
  "app-voice-onboarding",
  "mobile-nav-bar",
  "desktop-nav-bar",
  "official-channel-links",
  "play-page",
  "header-wallet-chip",
];

/** Brings everything that is on the page into one language. */
export function translatePage(language: string, textOf: (key: string) => string): void {
  const isPersian = language === "fa";
  const root = document.documentElement;
  document.title = textOf("main.title");
  root.lang = language === "debug" ? "en" : language;
  root.dir = isPersian ? "rtl" : "ltr";
  for (const id of ["locale-rtl-root", "sidebar-menu"]) {
    document.getElementById(id)?.classList.toggle("rtl-lang", isPersian);
  }
  translateMarkedElements(textOf);
  queueMicrotask(renderTranslatedElements);
}

function translateMarkedElements(textOf: (key: string) => string): void {
  for (const element of document.querySelectorAll("[data-i18n]")) {
    // An element or a template's marker inside must survive.
    if ([...element.childNodes].every((child) => child.nodeType === Node.TEXT_NODE)) {
      element.textContent = textOf(element.getAttribute("data-i18n")!);
    }
  }
  for (const name of markedAttributes) {
    const marker = `data-i18n-${name}`;
    for (const element of document.querySelectorAll(`[${marker}]`)) {
      element.setAttribute(name, textOf(element.getAttribute(marker)!));
    }
  }
}

function renderTranslatedElements(): void {
  for (const tag of TRANSLATED_ELEMENT_TAGS) {
    for (const element of document.querySelectorAll(tag)) {
      if (element instanceof LitElement) element.requestUpdate();
    }
  }
}
