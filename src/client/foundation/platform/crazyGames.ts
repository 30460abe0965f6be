/*
 * Passes the game's reports and questions to the portal's SDK, and gives harmless answers where
 * there is none. `maybeInit` has to run first: it waits for the portal's script, initializes the
 * SDK and resolves `readyPromise`. Questions such as `getUsername` wait a limited time for that
 * moment, while reports and buttons check `isReady` and are dropped if it is too early. After
 * initialization, calls to the SDK go through `call` or `callAsync`, which log errors and return a
 * fallback.
 */
import { localStore } from "../storage";
import { wait } from "../wait";
import { isInIframe } from "./isInIframe";

/** The portal's script provides this object as `window.CrazyGames.SDK`. */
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
    /** `getInviteParam` returns the `gameId` to a player who opens the invite. */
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

/**
 * Counted from each call of `ready`, not from the start of the page.
 */
const sdkTimeoutMs = 3000;
const scriptPollMs = 100;
/**
 * 100 polls of 100 ms wait about 10 seconds for the script. That is longer than `sdkTimeoutMs`, so
 * an early question can get its fallback although initialization succeeds later.
 */
const scriptPolls = 100;

/**
 * Connects the game to the portal that shows it in an iframe. Its methods never throw. Outside
 * the portal they do nothing, so callers don't have to check where the game runs.
 */
export class CrazyGamesAdapter {
  private initialized = false;
  /**
   * Ensures that the portal gets starts and stops in turn, without repeats.
   */
  private isGameplayActive = false;
  /**
   * The executor of `readyPromise` assigns this during construction. Keep it declared before the
   * promise: with standard class fields, a later declaration would reset it to undefined.
   */
  private resolveReady!: () => void;
  private readonly readyPromise = new Promise<void>((resolve) => {
    this.resolveReady = resolve;
  });

  /**
   * Reading the host throws if the outer page belongs to another domain, and that case counts as
   * the portal. A true result therefore doesn't prove that the SDK exists; `isReady` also requires
   * initialization.
   */
  isOnCrazyGames(): boolean {
    if (typeof window === "undefined" || !isInIframe()) return false;
    try {
      return window.top!.location.hostname.includes("crazygames");
    } catch (error) {
      console.log("[CrazyGames]: ", error);
      console.log("[CrazyGames], contains referrer: ", document.referrer.includes("crazygames"));
      // The browser hides the host of an outer page on another domain. It is probably the portal.
      return true;
    }
  }

  isReady(): boolean {
    return this.initialized && this.isOnCrazyGames();
  }

  ready(): Promise<boolean> {
    // Where initialization never happens, each call takes the full timeout before it returns
    // false. A timeout isn't final: once `readyPromise` has resolved, later calls return true.
    return Promise.race([this.readyPromise.then(() => true), wait(sdkTimeoutMs).then(() => false)]);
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
      // Reached only if `init` succeeds. After a failure the adapter stays unready, and another
      // call of `maybeInit` can try again.
      this.initialized = true;
      this.resolveReady();
      console.log("CrazyGames SDK initialized");
    } catch (error) {
      console.error("Failed to initialize CrazyGames SDK:", error);
    }
  }

  async getUsername(): Promise<string | null> {
    if (!(await this.ready())) return null;
    const user = await this.callAsync("get username", null, (sdk) => sdk.user.getUser());
    return user?.username ?? null;
  }

  async addAuthListener(callback: (user: PortalUser | null) => void): Promise<void> {
    // After a timeout the listener is not registered, and nothing tries again later.
    if (!(await this.ready())) return;
    console.log("registering CrazyGames auth listener");
    await this.callAsync("add auth listener", undefined, (sdk) =>
      sdk.user.addAuthListener(callback),
    );
  }

  /** Whether the player has asked the portal to open a lobby immediately. */
  async isInstantMultiplayer(): Promise<boolean> {
    // An invite takes precedence over opening a new lobby. One that was created on this device
    // counts as null here, so it doesn't get in the way.
    if (!(await this.ready()) || (await this.getInviteGameId()) !== null) return false;
    return this.callAsync(
      "read instant multiplayer",
      false,
      (sdk) => sdk.game.isInstantMultiplayer,
    );
  }

  async gameplayStart(): Promise<void> {
    // An early start is dropped rather than queued. The flag stays false, so the matching stop is
    // dropped too.
    if (!this.isReady()) return;
    if (this.isGameplayActive) {
      console.warn("Gameplay already started");
      return;
    }
    // Set before the wait, so that a second call is refused while the portal is still answering.
    // It stays set even if the report fails.
    this.isGameplayActive = true;
    await this.callAsync("report gameplay start", undefined, (sdk) => sdk.game.gameplayStart());
  }

  async gameplayStop(): Promise<void> {
    if (!this.isReady() || !this.isGameplayActive) return;
    this.isGameplayActive = false;
    await this.callAsync("report gameplay stop", undefined, (sdk) => sdk.game.gameplayStop());
  }

  async happytime(): Promise<void> {
    if (!this.isReady()) return;
    await this.callAsync("report happytime", undefined, (sdk) => sdk.game.happytime());
  }

  loadingStart(): void {
    if (this.isReady()) this.call("report loading start", (sdk) => sdk.game.loadingStart());
  }

  loadingStop(): void {
    if (this.isReady()) this.call("report loading stop", (sdk) => sdk.game.loadingStop());
  }

  showInviteButton(gameId: string): string | null {
    if (!this.isReady()) return null;
    // Makes `getInviteGameId` ignore this invite on the host's own device.
    localStore.set(gameId, "true");
    return this.call("show invite button", (sdk) => sdk.game.showInviteButton({ gameId }));
  }

  hideInviteButton(): void {
    if (this.isReady()) this.call("hide invite button", (sdk) => sdk.game.hideInviteButton());
  }

  createInviteLink(gameId: string): string | null {
    if (!this.isReady()) {
      console.warn("CrazyGames SDK not ready, cannot create invite link");
      return null;
    }
    return this.call("create invite link", (sdk) => sdk.game.inviteLink({ gameId }));
  }

  async getInviteGameId(): Promise<string | null> {
    if (!(await this.ready())) return null;
    // `call` also returns null after an error, so a failure looks the same as no invite.
    const gameId = this.call("get invite gameId", (sdk) => sdk.game.getInviteParam("gameId"));
    if (!gameId || localStore.get(gameId) === "true") return null;
    console.log("[CrazyGames] found invite link", gameId);
    return gameId;
  }

  /** Resolves when the advertisement has ended or failed. */
  async requestMidgameAd(): Promise<void> {
    if (!this.isReady()) return;
    await this.callAsync("request midgame ad", undefined, (sdk) => {
      // `requestAd` reports its end through callbacks, so a promise is wrapped around it. An error
      // resolves it as well: callers learn that the advertisement is over, not whether it was
      // shown. If `requestAd` itself throws, the promise rejects and `callAsync` handles it.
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

  private async callAsync<Result>(
    action: string,
    fallback: Result,
    method: (sdk: PortalSdk) => Promise<Result> | Result,
  ): Promise<Result> {
    try {
      // The `await` is needed although the method is async: without it, a rejected promise would
      // bypass the `catch`.
      return await method(window.CrazyGames!.SDK);
    } catch (error) {
      console.error(`Failed to ${action}:`, error);
      return fallback;
    }
  }

  /**
   * For methods of the SDK that return their result directly. It wouldn't catch the rejection of a
   * promise, so methods that may return one belong in `callAsync`.
   */
  private call<Result>(action: string, method: (sdk: PortalSdk) => Result): Result | null {
    try {
      return method(window.CrazyGames!.SDK);
    } catch (error) {
      console.error(`Failed to ${action}:`, error);
      return null;
    }
  }
}

/**
 * Readiness and the gameplay flag belong to the instance, so callers need to share this one.
 * Creating it doesn't touch the portal yet.
 */
export const crazyGames = new CrazyGamesAdapter();
