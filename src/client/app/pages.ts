import type { ParityCapability } from "../../protocol/site/runtimeAuthConfig";
import type { TagOf } from "../foundation/page/findElement";
import type { TextKey } from "../foundation/text/textKeys";
import type { BaseModal } from "../kit/modal/BaseModal";
import type { NavPictureName } from "./chrome/navIcons";

/** Whatever is built on `BaseModal` is a page, and a few others are. */
export type PageTag =
  TagOf<BaseModal> | "android-download-page" | "game-info-modal" | "ios-install-page";

interface Page {
  /** Of the place that `index.html` keeps for it. Without one it opens above the others. */
  readonly id?: string;
  /** Its code comes when it is first opened, or when the page has nothing else to do. */
  load(): Promise<unknown>;
  /** Whether a match closes it. The others are still there after the match. */
  readonly closesForMatch: boolean;
  /** What the server has to offer for it, and what players hear where it does not. */
  readonly needs?: { readonly capability: ParityCapability; readonly refusal: TextKey };
  /** Where the menus lead to it, with which picture and label. */
  readonly menu?: { readonly place: MenuPlace; readonly name: NavPictureName };
}

/** Before and after the way home. The account has a place of its own. */
export type MenuPlace = "start" | "account" | "end";

/** What opens on or above the home screen. Menus show it in this order. */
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

/** None for the home screen, which has no page behind it. */
export function tagOfPage(pageId: string): PageTag | undefined {
  return pageTags.find((tag) => pages[tag].id === pageId);
}
