import type { PublicLobbyInfo } from "../../../protocol/connection/lobby";
import type { GameConfig } from "../../../protocol/match/gameConfig";
import { storeValidUsername } from "../../account/name/guestName";
import { getGameSessionLastTurn, resumableGameSession } from "../../api/routing/gameSessionPins";
import {
  currentAddress,
  reloadPage,
  replaceAddress,
  withoutSlot,
} from "../../api/routing/pageAddress";
import { hasPlayerChanged } from "../../api/session/persistentId";
import { EventBus } from "../../foundation/EventBus";
import { findElement } from "../../foundation/page/findElement";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { hideUnplayedMatch, setPlayerStatus } from "../../foundation/page/playerStatus";
import { crazyGames } from "../../foundation/platform/crazyGames";
import { UserSettings } from "../../foundation/settings/UserSettings";
import { showPage } from "../../foundation/showPage";
import { localStore } from "../../foundation/storage";
import { translate } from "../../foundation/text/translate";
import { followPrize } from "../../interaction/result/prizes";
import { forgetLastLobby, lastLobby } from "../../lobby/private/lastLobby";
import {
  SendKickPlayerIntentEvent,
  SendUpdateGameConfigIntentEvent,
} from "../../session/events/intentEvents";
import { joinAttemptTracker } from "../../session/joining/joinAttemptTracker";
import { joinHooks } from "../../session/joining/joinHooks";
import { isMultiplayerJoinSource } from "../../session/joining/joinKind";
import { leaveForHome } from "../../session/joining/leaveLobby";
import { setTutorialMode } from "../../session/match/tutorialMode";
import { notifyReconnecting } from "../../session/overlay/connectionOverlay";
import { followPageHistory, rememberPage } from "../navigation/pageHistory";
import { openItemStore, refreshItemStore } from "./itemStore";
import { JoinFlow } from "./JoinFlow";
import type { JoinInvalidation } from "./joining/JoinAdmission";
import { closeJoinView, connectLobbyPages, joinView, openJoinView } from "./lobbyPages";
import { leaveLostMatch } from "./localMatch";
import { refreshHome } from "./pageParts";
import { handlePaymentReturn } from "./paymentReturn";
import { loadPlayer, onPlayerChange, retryAccount } from "./playerSession";
import { isAppReopened, lockWhilePlaying } from "./reopenedApp";
import { openProfile, routeAddress } from "./routeAddress";
import "../../competitive/competitiveEvents";

declare global {
  interface DocumentEventMap {
    "kick-player": CustomEvent<{ target: string }>;
    "update-game-config": CustomEvent<{ config: Partial<GameConfig> }>;
    "matchmaking-join-cancelled": CustomEvent<JoinInvalidation>;
    "open-matchmaking": Event;
    "auth-session-ready": CustomEvent<{ source: string }>;
    "guest-login-success": Event;
  }
  interface WindowEventMap {
    "auth-required": Event;
    "tutorial-stop-game": Event;
    "display-name-updated": CustomEvent<{ displayName?: string } | undefined>;
  }
}

const referralCodeKey = "duskward_referral_code";
const maxReferralCodeLength = 64;
const accountRetryMs = 10_000;

/** Connects the parts of the page: listens to the events of each and calls the others. */
export class AppController {
  /** Shared by all matches and their lobbies. */
  readonly eventBus = new EventBus();
  private readonly joins = new JoinFlow(this.eventBus);
  /** The public lobby that the player will join after signing in. */
  private pendingJoinAfterAuth: { gameID: string; publicLobbyInfo: PublicLobbyInfo } | null = null;
  private urlOfLastPopState: string | null = null;

  initialize(): void {
    leaveLostMatch();
    this.readReturnLinks();
    this.joins.turnstile.prefetch();
    connectLobbyPages(this.eventBus);
    new UserSettings().showDarkMode();
    hideVersion();
    this.listenToMatches();
    lockWhilePlaying();
    this.listenToPlayer();
    this.listenToStore();
    this.listenToAddress();
    void joinHooks.tutorial.reconcileTutorialState();
    void loadPlayer();
    void followPrize();

    // Resume the match of a reloaded page first, and only then follow the address.
    this.maybeResumePinnedMatch();
    void routeAddress(currentAddress());
    void this.resumeMatchOfClosedApp();
  }

  /** Reads a referral code or the outcome of a payment from the address. */
  private readReturnLinks(): void {
    const address = new URL(location.href);
    const code = address.searchParams.get("ref")?.trim();
    if (code) {
      localStore.set(referralCodeKey, code.slice(0, maxReferralCodeLength));
      address.searchParams.delete("ref");
      replaceAddress(address.href);
    }
    handlePaymentReturn(location.href);
  }

  private listenToMatches(): void {
    const { joins, eventBus } = this;
    addEventListener("pagehide", () => {
      console.log("Browser is closing");
      joins.suspend();
      void crazyGames.gameplayStop();
    });
    addEventListener("pageshow", ({ persisted }) => {
      // The browser restored the page from its cache, but the match ended when the player left.
      if (persisted && joins.hasJoined) location.reload();
    });
    document.addEventListener("join-lobby", ({ detail }) => {
      // This join replaces the one that waits for the player to sign in.
      this.pendingJoinAfterAuth = null;
      // Other matches have an address of their own, which Back leaves.
      if (detail.source === "tutorial") rememberPage("tutorial");
      void joins.handleJoinLobby(detail);
    });
    document.addEventListener("leave-lobby", ({ detail }) => joins.onLobbyLeft(detail?.lobby));
    addEventListener("tutorial-stop-game", () => {
      joins.stopTutorial();
      setTutorialMode(false);
    });
    addEventListener(
      "game-desync-resync",
      ({ detail }) => void joins.handleDesyncResync(detail.gameID),
    );
    const invalidate = ({ detail }: CustomEvent<JoinInvalidation>) =>
      joins.onJoinInvalidated(detail);
    document.addEventListener("matchmaking-join-cancelled", invalidate);
    document.addEventListener("duel-join-aborted", invalidate);
    document.addEventListener("duel-join-timeout", invalidate);
    document.addEventListener("kick-player", ({ detail }) =>
      eventBus.emit(new SendKickPlayerIntentEvent(detail.target)),
    );
    document.addEventListener("update-game-config", ({ detail }) =>
      eventBus.emit(new SendUpdateGameConfigIntentEvent(detail.config)),
    );
    document.addEventListener("open-matchmaking", () => showPage("page-matchmaking"));
  }

  private listenToPlayer(): void {
    document.addEventListener("userMeResponse", ({ detail }) => void onPlayerChange(detail));
    addEventListener("display-name-updated", ({ detail }) => {
      if (detail?.displayName) storeValidUsername(detail.displayName);
    });
    addEventListener("auth-required", () => {
      const attempt = joinAttemptTracker.currentAttempt();
      // A match that is being rebuilt shows nothing yet, but would cover the sign-in page.
      hideUnplayedMatch();
      this.pendingJoinAfterAuth = joinView()?.getPendingPublicJoin() ?? this.pendingJoinAfterAuth;
      this.joins.giveUpJoining("auth-required");
      if (joinView()?.isModalOpen) closeJoinView();
      // Duels have no join page that could leave the lobby. A duel that has begun can be resumed.
      else if (attempt && !getGameSessionLastTurn(attempt.gameID)) this.joins.handleLeaveLobby();
    });
    document.addEventListener("auth-session-ready", this.replayPendingJoin);
    document.addEventListener("guest-login-success", this.replayPendingJoin);
    // A sleeping page misses the `storage` event, and a page in a match ignores it.
    for (const moment of ["storage", "pageshow", "visibilitychange", "showPage"]) {
      addEventListener(moment, this.followAccount);
    }
    setInterval(() => {
      // Guests in a match stay guests until the match ends.
      if (!this.joins.hasJoined) void retryAccount();
    }, accountRetryMs);
  }

  /** All tabs share one player, so a sign-in or sign-out in another tab reloads this page. */
  private readonly followAccount = (): void => {
    // A reload would lose a lobby that the host is still creating.
    const isHosting = findElement("host-lobby-modal")?.isModalOpen === true;
    if (!this.joins.hasJoined && !isHosting && hasPlayerChanged()) reloadPage();
  };

  private readonly replayPendingJoin = (): void => {
    const join = this.pendingJoinAfterAuth;
    this.pendingJoinAfterAuth = null;
    if (join) dispatchDocumentEvent("join-lobby", { ...join, source: "public" });
  };

  private listenToStore(): void {
    document.addEventListener("flag-input-click", () => void openItemStore({ storeTab: "flags" }));
    document.addEventListener("pattern-input-click", () => void openItemStore());
    document.addEventListener("open-player-profile", ({ detail }) => {
      // Once loaded, the profile page handles this event itself.
      if (!findElement("player-profile-modal")) void openProfile(detail.publicId);
    });
    document.addEventListener("network-recovered", refreshItemStore);
    addEventListener("showPage", ({ detail: pageId }) => {
      if (pageId !== "page-play") return;
      // Show the page before this work delays it.
      setTimeout(() => {
        refreshItemStore();
        refreshHome();
      }, 50);
    });
  }

  // Changes of the address.

  private listenToAddress(): void {
    addEventListener("popstate", () => void this.onPopState());
    addEventListener("hashchange", ({ newURL }) => {
      // `popstate` has usually handled the same change already.
      if (newURL !== this.urlOfLastPopState) this.onHashChange();
      this.urlOfLastPopState = null;
    });
    addEventListener("app-url-opened", () => this.onRouteChange());
  }

  private async onPopState(): Promise<void> {
    const { joins } = this;
    this.urlOfLastPopState = location.href;
    if (!joins.hasJoined || !joins.currentUrl) {
      leaveLostMatch();
      if (!(await followPageHistory())) this.onHashChange();
      return;
    }
    if (!joins.leaveUnlessPlaying() && !confirm(translate("help_modal.exit_confirmation"))) {
      history.pushState(null, "", joins.currentUrl);
      return;
    }
    await crazyGames.gameplayStop();
    leaveForHome();
  }

  private onHashChange(): void {
    const address = currentAddress();
    if (joinView()?.isModalOpen) closeJoinView();
    this.follow(address);
  }

  private onRouteChange(): void {
    this.follow(currentAddress());
  }

  /** Callers read `address` before, since leaving the lobby changes the address. */
  private follow(address: ReturnType<typeof currentAddress>): void {
    if (this.joins.hasJoined) this.joins.handleLeaveLobby();
    if (location.href !== address.href) replaceAddress(address.href);
    void routeAddress(address);
  }

  /** Resumes the match of a phone app that the phone has closed in the background. */
  private async resumeMatchOfClosedApp(): Promise<void> {
    if (await isAppReopened()) this.maybeResumePinnedMatch(true);
  }

  /** After a reload, brings the player back into the match or its lobby. */
  private maybeResumePinnedMatch(isReload?: boolean): void {
    const pin = resumableGameSession({
      alreadyJoining: this.joins.hasJoined,
      pathname: withoutSlot(location.pathname),
      isReload,
    });
    if (!pin) {
      forgetLastLobby();
      return;
    }
    const { gameID, source, lastTurn } = pin;
    if (!lastTurn) {
      // Join only the lobby that this tab was in: any other could charge a fee unasked.
      if (gameID === lastLobby()) void openJoinView(gameID);
      return;
    }
    setPlayerStatus("returning", false);
    notifyReconnecting();
    dispatchDocumentEvent("join-lobby", {
      gameID,
      source: isMultiplayerJoinSource(source) ? source : "private",
      isPinnedRecovery: true,
    });
  }
}

function hideVersion(): void {
  for (const version of document.querySelectorAll<HTMLElement>(
    "#game-version, .game-version-display",
  )) {
    version.textContent = "";
    version.hidden = true;
  }
}
