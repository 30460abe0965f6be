/**
 * The pages behind the home screen, by their tags. Each loads when it is first opened, or when
 * the page has nothing else to do. Whoever needs one before calls `loadElement`.
 */
export const pageElements: Readonly<Record<string, () => Promise<unknown>>> = {
  "account-modal": () => import("../account/page/AccountModal"),
  "add-balance-modal": () => import("../account/wallet/AddBalanceModal"),
  "android-download-page": () => import("./install/AndroidDownloadPage"),
  "announcement-modal": () => import("../competitive/announcements/AnnouncementModal"),
  "duel-challenge-inbox": () => import("../competitive/duels/DuelChallengeInbox"),
  "duel-challenge-start-modal": () => import("../competitive/duels/DuelChallengeStartModal"),
  "event-board-modal": () => import("../competitive/events/EventBoardModal"),
  "flag-input-modal": () => import("../account/store/flags/FlagInputModal"),
  "help-modal": () => import("../help/HelpModal"),
  "game-info-modal": () => import("../lobby/results/GameInfoModal"),
  "host-lobby-modal": () => import("../lobby/private/HostLobbyModal"),
  "ios-install-page": () => import("./install/IosInstallPage"),
  "join-lobby-modal": () => import("../lobby/private/JoinLobbyModal"),
  "language-modal": () => import("../i18n/LanguageModal"),
  "leaderboard-modal": () => import("../competitive/leaderboards/LeaderboardModal"),
  "matchmaking-button": () => import("../competitive/ranked/MatchmakingButton"),
  "matchmaking-modal": () => import("../competitive/ranked/MatchmakingModal"),
  "news-button": () => import("../competitive/news/NewsButton"),
  "player-profile-modal": () => import("../account/profile/PlayerProfileModal"),
  "privacy-policy-modal": () => import("../help/PrivacyPolicyModal"),
  "ranked-modal": () => import("../competitive/ranked/RankedModal"),
  "single-player-modal": () => import("../lobby/solo/SinglePlayerModal"),
  "territory-patterns-modal": () => import("../account/store/TerritoryPatternsModal"),
  "token-login": () => import("../account/page/TokenLoginModal"),
  "troubleshooting-modal": () => import("../help/TroubleshootingModal"),
  "user-setting": () => import("./settings/UserSettingModal"),
};
