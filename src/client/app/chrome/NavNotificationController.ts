import type { ReactiveController, ReactiveControllerHost } from "lit";
import { getCosmeticsCatalogHash } from "../../api/cosmetics/catalogCache";
import { CLIENT_VERSION } from "../../foundation/clientVersion";
import { getGamesPlayed } from "../../foundation/settings/gamesPlayed";
import { localStore } from "../../foundation/storage";

declare global {
  interface DocumentEventMap {
    "events-nav-attention": CustomEvent<{ active: boolean }>;
    "duel-inbox-badge": CustomEvent<{ count?: number }>;
  }
}

const helpSeenKey = "helpSeen";
const storeSeenKey = "storeSeenHash";
const newsSeenKey = "newsSeenVersion";
/** A dot recommends the help page to players with fewer games than this. */
const minExperiencedGames = 10;

const normalizedVersion = CLIENT_VERSION.trim().replace(/^(?!v)/, "v");

/** Decides which menu items get a dot, because their page has something new. */
export class NavNotificationController implements ReactiveController {
  /** An event runs or is announced, and the player has not seen it. */
  eventsAttention = false;
  /** How many duel challenges wait for the player's answer. */
  duelBadgeCount = 0;
  private helpSeen = localStore.get(helpSeenKey) === "true";
  private hasNewCosmetics = false;
  private hasNewVersion = false;
  private announcementAttention = false;

  constructor(private readonly host: ReactiveControllerHost) {
    host.addController(this);
  }

  hostConnected(): void {
    document.addEventListener("announcement-nav-attention", this.handleAnnouncements);
    document.addEventListener("events-nav-attention", this.handleEvents);
    document.addEventListener("duel-inbox-badge", this.handleDuels);
    void this.checkStore();
    const seenVersion = localStore.get(newsSeenKey);
    this.hasNewVersion = seenVersion !== null && seenVersion !== normalizedVersion;
    if (seenVersion === null) localStore.set(newsSeenKey, normalizedVersion);
  }

  hostDisconnected(): void {
    document.removeEventListener("announcement-nav-attention", this.handleAnnouncements);
    document.removeEventListener("events-nav-attention", this.handleEvents);
    document.removeEventListener("duel-inbox-badge", this.handleDuels);
  }

  private readonly handleAnnouncements = ({
    detail,
  }: DocumentEventMap["announcement-nav-attention"]): void => {
    this.announcementAttention = Boolean(detail?.active);
    this.host.requestUpdate();
  };

  private readonly handleEvents = ({ detail }: DocumentEventMap["events-nav-attention"]): void => {
    this.eventsAttention = Boolean(detail?.active);
    this.host.requestUpdate();
  };

  private readonly handleDuels = ({ detail }: DocumentEventMap["duel-inbox-badge"]): void => {
    this.duelBadgeCount = detail?.count ?? 0;
    this.host.requestUpdate();
  };

  private async checkStore(): Promise<void> {
    const hash = await getCosmeticsCatalogHash().catch(() => undefined);
    if (hash === undefined) return;
    this.hasNewCosmetics = hash !== localStore.get(storeSeenKey);
    this.host.requestUpdate();
  }

  /** This dot does not hide the others, since most menus have no item for the news. */
  showNewsDot(): boolean {
    return this.hasNewVersion;
  }

  showStoreDot(): boolean {
    return this.hasNewCosmetics;
  }

  /** Players see the dot of the store first, and this dot after it. */
  showHelpDot(): boolean {
    const isNewcomer = !this.helpSeen && getGamesPlayed() < minExperiencedGames;
    return !this.showStoreDot() && (this.announcementAttention || isNewcomer);
  }

  readonly onNewsClick = (): void => {
    this.hasNewVersion = false;
    localStore.set(newsSeenKey, normalizedVersion);
    this.host.requestUpdate();
  };

  readonly onStoreClick = async (): Promise<void> => {
    this.hasNewCosmetics = false;
    this.host.requestUpdate();
    const hash = await getCosmeticsCatalogHash().catch(() => undefined);
    if (hash !== undefined) localStore.set(storeSeenKey, hash);
  };

  readonly onHelpClick = (): void => {
    this.helpSeen = true;
    localStore.set(helpSeenKey, "true");
    this.host.requestUpdate();
  };
}
