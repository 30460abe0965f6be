/**
 * The pages behind the home screen, by their tags. Each loads when it is first opened, or when
 * the page has nothing else to do. Whoever needs one before calls `loadElement`.
 */
export const pageElements: Readonly<Record<string, () => Promise<unknown>>> = {
  "host-lobby-modal": () => import("../lobby/private/HostLobbyModal"),
  "join-lobby-modal": () => import("../lobby/private/JoinLobbyModal"),
  "language-modal": () => import("../i18n/LanguageModal"),
  "single-player-modal": () => import("../lobby/solo/SinglePlayerModal"),
};
