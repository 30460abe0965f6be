import type { ParityCapability } from "../../protocol/site/runtimeAuthConfig";
import type { TagOf } from "../foundation/page/findElement";
import type { TextKey } from "../foundation/text/textKeys";
import type { BaseModal } from "../kit/modal/BaseModal";
import type { NavPictureName } from "./chrome/navIcons";

/** The tags of all elements that extend `BaseModal`, and of three other pages. */
export type PageTag =
  TagOf<BaseModal> | "android-download-page" | "game-info-modal" | "ios-install-page";

interface Page {
  /** The id of its element in `index.html`. Pages without an id open above the others. */
  readonly id?: string;
  /** Loads the code, when a player opens the page or while the browser is idle. */
  load(): Promise<unknown>;
  /** Whether a match closes the page when it begins. Other pages are still open after the match. */
  readonly closesForMatch: boolean;
  /** A feature that the server must have, and the message for players if it is missing. */
  readonly needs?: { readonly capability: ParityCapability; readonly refusal: TextKey };
  /** The page's item in the menus. `name` selects its picture and label. */
  readonly menu?: { readonly place: MenuPlace; readonly name: NavPictureName };
}

/** "start" is before the home button, "end" after it. The account has its own place. */
export type MenuPlace = "start" | "account" | "end";

/** All pages except the home screen. Menus list them in this order. */
export const pages: Readonly<Record<PageTag, Page>> = {
  "territory-patterns-modal": {
    id: "page-item-store",
    load: () => import("../account/store/TerritoryPatternsModal"),
    closesForMatch: true,
    menu: { place: "start", name: "store" },
  },
  "leaderboard-modal": {
    id: "page-leaderboard",
    load: () => import("../competitive/leaderboards/LeaderboardModal"),
    closesForMatch: false,
    needs: { capability: "leaderboards", refusal: "self_host_ui.leaderboard_unavailable" },
    menu: { place: "start", name: "leaderboard" },
  },
  "event-board-modal": {
    id: "page-events",
    load: () => import("../competitive/events/EventBoardModal"),
    closesForMatch: false,
    needs: { capability: "events", refusal: "self_host_ui.events_unavailable" },
    menu: { place: "start", name: "events" },
  },
  "account-modal": {
    id: "page-account",
    load: () =>
      Promise.all([
        import("../account/page/AccountModal"),
        import("../competitive/duels/DuelChallengeInbox"),
      ]),
    closesForMatch: true,
    menu: { place: "account", name: "account" },
  },
  "user-setting": {
    id: "page-settings",
    load: () => import("./settings/UserSettingModal"),
    closesForMatch: true,
    menu: { place: "end", name: "settings" },
  },
  "help-modal": {
    id: "page-help",
    load: () => import("../help/HelpModal"),
    closesForMatch: true,
    menu: { place: "end", name: "help" },
  },
  "single-player-modal": {
    id: "page-single-player",
    load: () => import("../lobby/solo/SinglePlayerModal"),
    closesForMatch: true,
  },
  "host-lobby-modal": {
    id: "page-host-lobby",
    load: () => import("../lobby/private/HostLobbyModal"),
    closesForMatch: true,
  },
  "join-lobby-modal": {
    id: "page-join-lobby",
    load: () => import("../lobby/private/JoinLobbyModal"),
    closesForMatch: true,
  },
  "ranked-modal": {
    id: "page-ranked",
    load: () => import("../competitive/ranked/RankedModal"),
    closesForMatch: false,
    needs: { capability: "rankedMatchmaking", refusal: "self_host_ui.ranked_unavailable" },
  },
  "matchmaking-modal": {
    id: "page-matchmaking",
    load: () =>
      Promise.all([
        import("../competitive/ranked/MatchmakingModal"),
        import("../competitive/ranked/MatchmakingButton"),
      ]),
    closesForMatch: true,
    needs: { capability: "rankedMatchmaking", refusal: "self_host_ui.matchmaking_unavailable" },
  },
  "duel-challenge-start-modal": {
    id: "page-duel-challenge-start",
    load: () => import("../competitive/duels/DuelChallengeStartModal"),
    closesForMatch: true,
  },
  "player-profile-modal": {
    id: "page-profile",
    load: () => import("../account/profile/PlayerProfileModal"),
    closesForMatch: false,
  },
  "add-balance-modal": {
    id: "page-add-balance",
    load: () => import("../account/wallet/AddBalanceModal"),
    closesForMatch: false,
  },
  "flag-input-modal": {
    id: "flag-input-modal",
    load: () => import("../account/store/flags/FlagInputModal"),
    closesForMatch: true,
  },
  "language-modal": {
    id: "page-language",
    load: () => import("../i18n/LanguageModal"),
    closesForMatch: true,
  },
  "troubleshooting-modal": {
    id: "page-troubleshooting",
    load: () => import("../help/TroubleshootingModal"),
    closesForMatch: true,
  },
  "privacy-policy-modal": {
    id: "page-privacy",
    load: () => import("../help/PrivacyPolicyModal"),
    closesForMatch: false,
  },
  "android-download-page": {
    id: "page-android-download",
    load: () => import("./install/AndroidDownloadPage"),
    closesForMatch: false,
  },
  "ios-install-page": {
    id: "page-ios-install",
    load: () => import("./install/IosInstallPage"),
    closesForMatch: false,
  },
  "token-login": {
    load: () => import("../account/page/TokenLoginModal"),
    closesForMatch: true,
  },
  "announcement-modal": {
    load: () => import("../competitive/announcements/AnnouncementModal"),
    closesForMatch: false,
  },
  "news-modal": {
    load: () => import("../competitive/news/NewsButton"),
    closesForMatch: true,
  },
  "credits-modal": {
    load: () => import("../competitive/news/CreditsModal"),
    closesForMatch: true,
  },
  "game-info-modal": {
    load: () => import("../lobby/results/GameInfoModal"),
    closesForMatch: true,
  },
};

export const pageTags = Object.keys(pages) as PageTag[];

/** Undefined for the home screen, which is not in `pages`. */
export function tagOfPage(pageId: string): PageTag | undefined {
  return pageTags.find((tag) => pages[tag].id === pageId);
}
