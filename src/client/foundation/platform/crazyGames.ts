import { localStore } from "../storage";
import { isInIframe } from "./isInIframe";

/** What the portal's script puts on the page. */
interface PortalSdk {
  init(): Promise<void>;
  user: {
    getUser(): Promise<PortalUser | null>;
    addAuthListener(callback: (user: PortalUser | null) => void): void;
  };
  game: {
    readonly isInstantMultiplayer: boolean;
    gameplayStart(): Promise<void> | void;
    gameplayStop(): Promise<void> | void;
    happytime(): Promise<void> | void;
    loadingStart(): void;
    loadingStop(): void;
    /** What goes into an invite comes out again by its name. */
    showInviteButton(invite: { gameId: string }): string;
    hideInviteButton(): void;
    inviteLink(invite: { gameId: string }): string;
    getInviteParam(name: "gameId"): string | null;
  };
  ad: {
    requestAd(
      kind: "midgame",
      callbacks: { adFinished(): void; adError(error: unknown): void; adStarted(): void },
    ): void;
  };
}

export interface PortalUser {
  username: string;
}

declare global {
  interface Window {
    CrazyGames?: { SDK: PortalSdk };
  }
}

const sdkPatienceMs = 3000;
const scriptPollMs = 100;
const scriptPolls = 100;

/**
 * The game portal that shows the game in a frame. Elsewhere nothing here has any
 * effect, so nobody has to ask first, and nothing here ever throws.
 */
export class CrazyGamesAdapter {
  private initialized = false;
  private isGameplayActive = false;
  private resolveReady!: () => void;
  private readonly readyPromise = new Promise<void>((resolve) => {
    this.resolveReady = resolve;
  });

  isOnCrazyGames(): boolean {
    if (typeof window === "undefined" || !isInIframe()) return false;
    try {
      return window.top!.location.hostname.includes("crazygames");
    } catch (error) {
      console.log("[CrazyGames]: ", error);
      console.log("[CrazyGames], contains referrer: ", document.referrer.includes("crazygames"));
      // A page that frames the game and hides its name is taken for the portal.
      return true;
    }
  }

  isReady(): boolean {
    return this.initialized && this.isOnCrazyGames();
  }

  ready(): Promise<boolean> {
    return Promise.race([
      this.readyPromise.then(() => true),
      wait(sdkPatienceMs).then(() => false),
    ]);
  }

  async maybeInit(): Promise<void> {
    if (this.initialized) {
      console.warn("CrazyGames SDK already initialized");
      return;
    }
    if (!this.isOnCrazyGames()) {
      console.log("Not running on CrazyGames platform, not initializing SDK");
      return;
    }
    for (let polls = 0; !window.CrazyGames && polls < scriptPolls; polls++) {
      await wait(scriptPollMs);
    }
    if (!window.CrazyGames) {
      console.warn("CrazyGames SDK not available");
      return;
    }
    try {
      await window.CrazyGames.SDK.init();
      this.initialized = true;
      this.resolveReady();
      console.log("CrazyGames SDK initialized");
    } catch (error) {
      console.error("Failed to initialize CrazyGames SDK:", error);
    }
  }

  async getUsername(): Promise<string | null> {
    if (!(await this.ready())) return null;
    const user = await this.ask("get username", null, (sdk) => sdk.user.getUser());
    return user?.username ?? null;
  }

  async addAuthListener(callback: (user: PortalUser | null) => void): Promise<void> {
    if (!(await this.ready())) return;
    console.log("registering CrazyGames auth listener");
    await this.ask("add auth listener", undefined, (sdk) => sdk.user.addAuthListener(callback));
  }

  /** Whether the portal's player wants to open a lobby at once. */
  async isInstantMultiplayer(): Promise<boolean> {
    if (!(await this.ready()) || (await this.getInviteGameId()) !== null) return false;
    return this.ask("read instant multiplayer", false, (sdk) => sdk.game.isInstantMultiplayer);
  }

  async gameplayStart(): Promise<void> {
    if (!this.isReady()) return;
    if (this.isGameplayActive) {
      console.warn("Gameplay already started");
      return;
    }
    this.isGameplayActive = true;
    await this.ask("report gameplay start", undefined, (sdk) => sdk.game.gameplayStart());
  }

  async gameplayStop(): Promise<void> {
    if (!this.isReady() || !this.isGameplayActive) return;
    this.isGameplayActive = false;
    await this.ask("report gameplay stop", undefined, (sdk) => sdk.game.gameplayStop());
  }

  async happytime(): Promise<void> {
    if (!this.isReady()) return;
    await this.ask("report happytime", undefined, (sdk) => sdk.game.happytime());
  }

  loadingStart(): void {
    if (this.isReady()) this.tell("report loading start", (sdk) => sdk.game.loadingStart());
  }

  loadingStop(): void {
    if (this.isReady()) this.tell("report loading stop", (sdk) => sdk.game.loadingStop());
  }

  showInviteButton(gameId: string): string | null {
    if (!this.isReady()) return null;
    // Or the host would follow their own invite.
    localStore.set(gameId, "true");
    return this.tell("show invite button", (sdk) => sdk.game.showInviteButton({ gameId }));
  }

  hideInviteButton(): void {
    if (this.isReady()) this.tell("hide invite button", (sdk) => sdk.game.hideInviteButton());
  }

  createInviteLink(gameId: string): string | null {
    if (!this.isReady()) {
      console.warn("CrazyGames SDK not ready, cannot create invite link");
      return null;
    }
    return this.tell("create invite link", (sdk) => sdk.game.inviteLink({ gameId }));
  }

  async getInviteGameId(): Promise<string | null> {
    if (!(await this.ready())) return null;
    const gameId = this.tell("get invite gameId", (sdk) => sdk.game.getInviteParam("gameId"));
    if (!gameId || localStore.get(gameId) === "true") return null;
    console.log("[CrazyGames] found invite link", gameId);
    return gameId;
  }

  /** Lasts until the advertisement is over, or has failed. */
  async requestMidgameAd(): Promise<void> {
    if (!this.isReady()) return;
    await this.ask("request midgame ad", undefined, (sdk) => {
      return new Promise<void>((resolve) => {
        sdk.ad.requestAd("midgame", {
          adFinished: resolve,
          adError: (error) => {
            console.error("Midgame ad failed:", error);
            resolve();
          },
          adStarted: () => {},
        });
      });
    });
  }

  private async ask<Answer>(
    what: string,
    fallback: Answer,
    question: (sdk: PortalSdk) => Promise<Answer> | Answer,
  ): Promise<Answer> {
    try {
      return await question(window.CrazyGames!.SDK);
    } catch (error) {
      console.error(`Failed to ${what}:`, error);
      return fallback;
    }
  }

  private tell<Answer>(what: string, order: (sdk: PortalSdk) => Answer): Answer | null {
    try {
      return order(window.CrazyGames!.SDK);
    } catch (error) {
      console.error(`Failed to ${what}:`, error);
      return null;
    }
  }
}

export const crazyGames = new CrazyGamesAdapter();

function wait(ms: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, ms));
}
