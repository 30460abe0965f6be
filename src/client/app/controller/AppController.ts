import type { PublicLobbyInfo } from "../../../protocol/connection/lobby";
import type { GameConfig } from "../../../protocol/match/gameConfig";
import { storeValidUsername } from "../../account/name/guestName";
import { getGameSessionLastTurn, resumableGameSession } from "../../api/routing/gameSessionPins";
import {
  currentAddress,
  replaceAddress,
  startPageAnew,
  withoutSlot,
} from "../../api/routing/pageAddress";
import { hasPlayerChanged } from "../../api/session/persistentId";
import { EventBus } from "../../foundation/EventBus";
import { findElement } from "../../foundation/page/findElement";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { hideUnplayedMatch, movePlayer } from "../../foundation/page/whereabouts";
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
import { companions } from "../../session/joining/companions";
import { joinAttemptTracker } from "../../session/joining/joinAttemptTracker";
import { isMultiplayerJoinSource } from "../../session/joining/joinKind";
import { leaveForHome } from "../../session/joining/leaveLobby";
import { setTutorialMode } from "../../session/match/tutorialMode";
import { notifyReconnecting } from "../../session/overlay/connectionOverlay";
import { followPageHistory } from "../navigation/pageHistory";
import { openItemStore, refreshItemStore } from "./itemStore";
import { JoinFlow } from "./JoinFlow";
import type { JoinInvalidation } from "./joining/JoinAdmission";
import { closeJoinView, connectLobbyPages, joinView, openJoinView } from "./lobbyPages";
import { leaveLostMatch } from "./localMatch";
import { refreshHome } from "./pageParts";
import { handlePaymentReturn } from "./paymentReturn";
import { greetPlayer, lookForAccount, meetPlayer } from "./playerSession";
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

/** Leads from one part of the game to the next: what the player does in one is heard of here. */
export class AppController {
  /** One for all matches and their lobbies. */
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
    void companions.tutorial.reconcileTutorialState();
    void meetPlayer();
    void followPrize();

    // Before the address leads to a page: the match that was on it comes first.
    this.maybeResumePinnedMatch();
    void routeAddress(currentAddress());
    void this.resumeMatchOfClosedApp();
  }

  /** An invitation, or the end of a payment. */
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
      // The browser has kept the page, but its match ended when the player went elsewhere.
      if (persisted && joins.hasJoined) location.reload();
    });
    document.addEventListener("join-lobby", ({ detail }) => {
      // Whoever goes elsewhere is not to be fetched back by a later sign-in.
      this.pendingJoinAfterAuth = null;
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
    document.addEventListener("userMeResponse", ({ detail }) => void greetPlayer(detail));
    addEventListener("display-name-updated", ({ detail }) => {
      if (detail?.displayName) storeValidUsername(detail.displayName);
    });
    addEventListener("auth-required", () => {
      const attempt = joinAttemptTracker.currentAttempt();
      // A match that is built anew has nothing to show yet, and would hide the page to sign in.
      hideUnplayedMatch();
      this.pendingJoinAfterAuth = joinView()?.getPendingPublicJoin() ?? this.pendingJoinAfterAuth;
      this.joins.giveUpJoining("auth-required");
      if (joinView()?.isModalOpen) closeJoinView();
      // A duel has no page that could leave it. One that has begun can be taken up again.
      else if (attempt && !getGameSessionLastTurn(attempt.gameID)) this.joins.handleLeaveLobby();
    });
    document.addEventListener("auth-session-ready", this.replayPendingJoin);
    document.addEventListener("guest-login-success", this.replayPendingJoin);
    // A page that was asleep has not heard of it, and one in a match has not followed.
    for (const moment of ["storage", "pageshow", "visibilitychange", "showPage"]) {
      addEventListener(moment, this.followAccount);
    }
    setInterval(() => {
      // A guest who plays stays one until the end.
      if (!this.joins.hasJoined) void lookForAccount();
    }, accountRetryMs);
  }

  /** One browser, one player: whoever has signed in or out in another tab has done so here. */
  private readonly followAccount = (): void => {
    // A lobby that is still being made would be lost to its host.
    const isHosting = findElement("host-lobby-modal")?.isModalOpen === true;
    if (!this.joins.hasJoined && !isHosting && hasPlayerChanged()) startPageAnew();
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
      // Once its code is there, the page listens by itself.
      if (!findElement("player-profile-modal")) void openProfile(detail.publicId);
    });
    document.addEventListener("network-recovered", refreshItemStore);
    addEventListener("showPage", ({ detail: pageId }) => {
      if (pageId !== "page-play") return;
      // The player sees the page first.
      setTimeout(() => {
        refreshItemStore();
        refreshHome();
      }, 50);
    });
  }

  // The address.

  private listenToAddress(): void {
    addEventListener("popstate", () => void this.onPopState());
    addEventListener("hashchange", ({ newURL }) => {
      // As a rule it comes along with the other event.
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
    if (!joins.leaveUnforced() && !confirm(translate("help_modal.exit_confirmation"))) {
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

  /** Leaving changes the address, so it takes one that was read before. */
  private follow(address: ReturnType<typeof currentAddress>): void {
    if (this.joins.hasJoined) this.joins.handleLeaveLobby();
    if (location.href !== address.href) replaceAddress(address.href);
    void routeAddress(address);
  }

  /** A phone may also close the app by itself. */
  private async resumeMatchOfClosedApp(): Promise<void> {
    if (await isAppReopened()) this.maybeResumePinnedMatch(true);
  }

  /** Who reloads the page comes back to the match, or to its lobby. */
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
      // Whoever has gone home since, or waits in another tab, would pay for a place unasked.
      if (gameID === lastLobby()) void openJoinView(gameID);
      return;
    }
    movePlayer("returning", false);
    notifyReconnecting();
    dispatchDocumentEvent("join-lobby", {
      gameID,
      source: isMultiplayerJoinSource(source) ? source : "private",
      isPinnedRecovery: true,
    });
  }
}

/** Players have no use for it. */
function hideVersion(): void {
  for (const version of document.querySelectorAll<HTMLElement>(
    "#game-version, .game-version-display",
  )) {
    version.textContent = "";
    version.hidden = true;
  }
}
