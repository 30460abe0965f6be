import type { ReactiveController, ReactiveControllerHost } from "lit";
import type { PublicLobbiesMessage, PublicLobbyInfo } from "../../../protocol/connection/lobby";
import type { PublicGameType } from "../../../protocol/lobby/tiers";
import { loadServerConfig } from "../../api/config/loadServerConfig";
import {
  fetchActiveDeploymentSlot,
  lastActiveDeploymentSlot,
} from "../../api/routing/deploymentSlot";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { isInGame } from "../../foundation/page/playerStatus";
import { wait } from "../../foundation/wait";
import { PublicLobbySocket } from "./PublicLobbySocket";
import { findTierLobby } from "./publicTiers";

declare global {
  interface DocumentEventMap {
    "public-lobbies-update": CustomEvent<{ payload: PublicLobbiesMessage }>;
  }
}

const maxFeedWaitMs = 3000;

/** Receives the open public lobbies while the player is on the home screen. */
export class LobbyFeed implements ReactiveController {
  /** In seconds. 0 until the configuration is loaded. */
  defaultLobbyTime = 0;
  private lobbies?: PublicLobbiesMessage;
  private readonly socket = new PublicLobbySocket((message) => this.receive(message));
  /** How many milliseconds the server's clock is ahead of the local one. */
  private serverTimeOffset = 0;
  private slot = lastActiveDeploymentSlot();
  private countdowns?: ReturnType<typeof setInterval>;

  constructor(
    private readonly host: ReactiveControllerHost & Pick<Element, "isConnected">,
    private readonly onLobbies: (message: PublicLobbiesMessage) => void,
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

  /** Starts the feed if it does not run. During a match, stops it. */
  resync(force = false): void {
    if (isInGame()) this.stop();
    else if (force || !this.socket.isConnectingOrOpen()) void this.socket.start();
  }

  /** Called when the player returns to the page. */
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

  /** Waits for the first lobbies if the feed is only just starting, as after a match. */
  async pickAnew(tier: PublicGameType): Promise<PublicLobbyInfo | undefined> {
    if (!this.socket.isOpen()) {
      const update = new Promise((resolve) =>
        document.addEventListener("public-lobbies-update", resolve, { once: true }),
      );
      await Promise.race([update, wait(maxFeedWaitMs)]);
    }
    return this.pick(tier);
  }

  private receive(message: PublicLobbiesMessage): void {
    dispatchDocumentEvent("public-lobbies-update", { payload: message });
    if (!this.isWatched) return;
    this.lobbies = message;
    this.serverTimeOffset = message.serverTime - Date.now();
    this.slot = lastActiveDeploymentSlot();
    this.onLobbies(message);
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
