import type { ReactiveController, ReactiveControllerHost } from "lit";
import type { PublicLobbiesMessage, PublicLobbyInfo } from "../../../protocol/connection/lobby";
import type { PublicGameType } from "../../../protocol/lobby/tiers";
import { loadServerConfig } from "../../api/config/loadServerConfig";
import {
  fetchActiveDeploymentSlot,
  lastActiveDeploymentSlot,
} from "../../api/routing/deploymentSlot";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { isInGame } from "../../foundation/page/whereabouts";
import { PublicLobbySocket } from "./PublicLobbySocket";
import { findTierLobby } from "./publicTiers";

declare global {
  interface DocumentEventMap {
    "public-lobbies-update": CustomEvent<{ payload: PublicLobbiesMessage }>;
  }
}

const feedPatienceMs = 3000;

/** The public lobbies that are open, for as long as the player looks at the home screen. */
export class LobbyFeed implements ReactiveController {
  /** In seconds; 0 until the configuration is read. */
  defaultLobbyTime = 0;
  private lobbies?: PublicLobbiesMessage;
  private readonly socket = new PublicLobbySocket((message) => this.hear(message));
  /** The server's clock is ahead of the local one by so many milliseconds. */
  private serverTimeOffset = 0;
  private slot = lastActiveDeploymentSlot();
  private countdowns?: ReturnType<typeof setInterval>;

  constructor(
    private readonly host: ReactiveControllerHost & Pick<Element, "isConnected">,
    private readonly onNews: (message: PublicLobbiesMessage) => void,
  ) {
    host.addController(this);
  }

  hostConnected(): void {
    void this.socket.start();
    void this.loadLobbyTime();
    this.countdowns = setInterval(() => {
      if (this.lobbies && this.isWatched) this.host.requestUpdate();
    }, 1000);
  }

  hostDisconnected(): void {
    clearInterval(this.countdowns);
    this.stop();
  }

  get isWatched(): boolean {
    return this.host.isConnected && !isInGame();
  }

  get serverTime(): number {
    return Date.now() + this.serverTimeOffset;
  }

  stop(): void {
    this.socket.stop();
  }

  /** Sees to it that the feed runs, except during a match. */
  resync(force = false): void {
    if (isInGame()) this.stop();
    else if (force || !this.socket.isConnectingOrOpen()) void this.socket.start();
  }

  /** The player looks at the page again. */
  async catchUp(): Promise<void> {
    if (!this.isWatched) return;
    if (!this.socket.isOpen()) this.resync();
    // New lobbies are opened on the active slot only.
    const slot = await fetchActiveDeploymentSlot(undefined, { bypassCache: true });
    if (!slot || slot === this.slot) return;
    this.slot = slot;
    this.resync(true);
  }

  /** The lobby that a tier's card shows and joins. */
  pick(tier: PublicGameType): PublicLobbyInfo | undefined {
    return findTierLobby(this.lobbies?.games[tier] ?? [], this.serverTime);
  }

  /** The feed was off during a match, and starts again after it. */
  async pickAnew(tier: PublicGameType): Promise<PublicLobbyInfo | undefined> {
    if (!this.socket.isOpen()) {
      const news = new Promise((resolve) =>
        document.addEventListener("public-lobbies-update", resolve, { once: true }),
      );
      await Promise.race([news, new Promise((resolve) => setTimeout(resolve, feedPatienceMs))]);
    }
    return this.pick(tier);
  }

  private hear(message: PublicLobbiesMessage): void {
    dispatchDocumentEvent("public-lobbies-update", { payload: message });
    if (!this.isWatched) return;
    this.lobbies = message;
    this.serverTimeOffset = message.serverTime - Date.now();
    this.slot = lastActiveDeploymentSlot();
    this.onNews(message);
    this.host.requestUpdate();
  }

  private async loadLobbyTime(): Promise<void> {
    try {
      this.defaultLobbyTime = (await loadServerConfig()).gameCreationRate() / 1000;
      this.host.requestUpdate();
    } catch (error) {
      console.warn("How long lobbies stay open is not known", error);
    }
  }
}
