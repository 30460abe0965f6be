import { html, nothing } from "lit";
import { customElement, state } from "lit/decorators.js";
import type { PublicLobbyInfo } from "../../../protocol/connection/lobby";
import { getGameSessionLastTurn } from "../../api/routing/gameSessionPins";
import type { EventBus } from "../../foundation/EventBus";
import { findElement } from "../../foundation/page/findElement";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { showMessage } from "../../foundation/page/showMessage";
import type { TextKey } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import { BaseModal } from "../../kit/modal/BaseModal";
import { onDocument } from "../../kit/pageListeners";
import { companions } from "../../session/joining/companions";
import { attendLobby } from "./attendLobby";
import { findLobby } from "./findLobby";
import { LobbyIdForm } from "./LobbyIdForm";
import { forgetLastLobby } from "./lastLobby";
import { createPrivateGame } from "./privateGames";
import { renderLobbyFooter, renderWaitingLobby } from "./renderWaitingLobby";
import { updateHistory } from "./updateHistory";
import { WaitingLobby } from "./WaitingLobby";
import "../../kit/widgets/CopyButton";

/** Leads into a lobby that somebody named, and shows every lobby until its match begins. */
@customElement("join-lobby-modal")
export class JoinLobbyModal extends BaseModal {
  /** Brings the news of the lobby. */
  eventBus?: EventBus;

  /** It also stays as it is until the match covers it. */
  protected override readonly drawnOnlyWhenOpen = true;

  /** Without one, the page asks for its id. */
  @state() private lobby?: WaitingLobby;
  private readonly idForm = new LobbyIdForm((lobbyId) => void this.handleUrlJoin(lobbyId));
  /** From the opening of the page to its close. */
  private attendance?: AbortController;

  override disconnectedCallback(): void {
    super.disconnectedCallback();
    this.endAttendance();
  }

  /** Without an id it asks for one. The router opens it like that, also with a lobby on screen. */
  override open(lobbyId = "", publicLobbyInfo?: PublicLobbyInfo): void {
    if (lobbyId && publicLobbyInfo) {
      this.startTrackingLobby(lobbyId).updateFromLobby(publicLobbyInfo);
    } else if (lobbyId) {
      void this.handleUrlJoin(lobbyId);
    }
    super.open();
    if (!this.lobby) void this.updateComplete.then(() => this.idForm.focus());
  }

  protected override onOpen(): void {
    this.attendance ??= attendLobby("JoinLobbyModal", this.eventBus, (news) =>
      this.lobby?.handleLobbyInfo(news),
    );
  }

  /** Whoever closes the page gives the lobby up, unless the page has let go of it before. */
  protected override onClose(): void {
    if (!this.attendance) return;
    const { lobby } = this;
    this.endAttendance();
    if (lobby) this.raise("leave-lobby", { lobby: lobby.gameID });
    // After a reload that could not reach the lobby.
    else forgetLastLobby();
    updateHistory("/");
  }

  private endAttendance(): void {
    this.attendance?.abort();
    this.attendance = undefined;
    this.forgetLobby();
    this.idForm.setLobbyId("");
  }

  closeAndLeave(): void {
    // A join can still fail when the page has closed for its match.
    updateHistory("/");
    this.close();
  }

  /** The match begins, and the player is in it. */
  closeWithoutLeaving(): void {
    this.endAttendance();
    this.close({ restorePlayPage: false });
  }

  /** Back from the form leads home, too. */
  leaveLobby(): void {
    if (this.attendance) this.close();
  }

  @onDocument("leave-lobby")
  handleLeaveLobby({ detail }: DocumentEventMap["leave-lobby"]): void {
    if (!this.lobby || (detail?.lobby && detail.lobby !== this.lobby.gameID)) return;
    this.endAttendance();
    this.close();
  }

  private raise(name: string, detail: object): void {
    this.dispatchEvent(new CustomEvent(name, { detail, bubbles: true, composed: true }));
  }

  // The way to a lobby.

  private async handleUrlJoin(lobbyId: string): Promise<void> {
    const lobby = this.startTrackingLobby(lobbyId);
    try {
      const found = await findLobby(lobbyId, lobby.signal);
      if (typeof found === "string") {
        this.refuse(lobbyId, found);
        return;
      }
      // The server has nobody to let in while the player learns the game, or watches a match.
      lobby.joinedAt = undefined;
      if (found.gameRecord || (await this.passTutorial(lobby))) this.raise("join-lobby", found);
    } catch (error) {
      if (lobby.signal.aborted) return;
      console.error("Error checking lobby:", error);
      this.refuse(lobbyId, "private_lobby.error");
    }
  }

  /** A newcomer plays the tutorial in place of this page, and then comes back to it. */
  private async passTutorial(lobby: WaitingLobby): Promise<boolean> {
    const { tutorial } = companions;
    const isPassed = await tutorial.ensureTutorialBeforeMultiplayer({ source: "private" });
    // The player may have gone on to another lobby.
    if (this.lobby && this.lobby !== lobby) return false;
    if (isPassed) {
      this.startTrackingLobby(lobby.gameID);
      if (!this.isModalOpen) super.open();
    } else {
      this.forgetLobby();
      this.close();
    }
    return isPassed;
  }

  /** Back to the form, where the id can be mended. */
  private refuse(lobbyId: string, messageKey: TextKey): void {
    this.forgetLobby();
    this.say(messageKey, "red");
    void this.updateComplete.then(() => this.idForm.setLobbyId(lobbyId));
  }

  private say(messageKey: TextKey, color: string): void {
    showMessage(translate(messageKey), color, 3000);
  }

  // The lobby on screen.

  private startTrackingLobby(lobbyId: string): WaitingLobby {
    this.forgetLobby();
    const lobby = new WaitingLobby(lobbyId, {
      onChange: () => this.requestUpdate(),
      onEntry: () => this.greet(lobby),
      onSilence: () => {
        showMessage(translate("public_lobby.join_timeout"), "red", 3500);
        this.closeAndLeave();
      },
    });
    this.lobby = lobby;
    return lobby;
  }

  private forgetLobby(): void {
    this.lobby?.forget();
    this.lobby = undefined;
  }

  /** To go on with after the player has signed in. */
  getPendingPublicJoin(): { gameID: string; publicLobbyInfo: PublicLobbyInfo } | null {
    const { gameID, lastPublicLobbyInfo: publicLobbyInfo } = this.lobby ?? {};
    return gameID && publicLobbyInfo ? { gameID, publicLobbyInfo } : null;
  }

  /** Says what there is to wait for. Only a private lobby has a host, and only others wait. */
  private greet(lobby: WaitingLobby): void {
    if (lobby.gameConfig?.entryFee) dispatchDocumentEvent("wallet-refresh-requested");
    if (!lobby.isPrivate) return;
    if (lobby.isHost) void this.openHostPage(lobby);
    else this.say("private_lobby.joined_waiting", "green");
  }

  /** Whoever has made the lobby and reloads the page sets it up again. */
  private async openHostPage(lobby: WaitingLobby): Promise<void> {
    try {
      // The server refuses whoever only stands in for a host who has left.
      await createPrivateGame(lobby.gameID);
      await import("./HostLobbyModal");
    } catch {
      return;
    }
    const { gameID, gameConfig, players: clients, currentClientID, signal } = lobby;
    if (signal.aborted || !gameConfig) return;
    this.closeWithoutLeaving();
    findElement("host-lobby-modal")?.openAgain({
      gameID,
      gameConfig,
      clients,
      lobbyCreatorClientID: currentClientID,
    });
  }

  override render() {
    const { lobby } = this;
    return this.renderPage(
      {
        title: translate(titleKey(lobby)),
        onBack: () => this.closeAndLeave(),
        ariaLabel: translate("common.close"),
        rightContent: lobby?.isPrivate
          ? html`<copy-button dir="ltr" .lobbyId=${lobby.gameID}></copy-button>`
          : undefined,
      },
      lobby ? this.renderLobby(lobby) : this.idForm.render(),
    );
  }

  private renderLobby(lobby: WaitingLobby) {
    // Of a match that runs, the server tells no lobby.
    const isBack = !lobby.gameConfig && getGameSessionLastTurn(lobby.gameID) > 0;
    const connectingKey = isBack ? "connection_overlay.reconnecting" : "public_lobby.connecting";
    return html`
      <div class="app-page-scroll min-h-0 flex-1 overflow-y-auto p-4 lg:p-6">
        <div class="mx-auto flex max-w-5xl flex-col gap-6">
          ${
            lobby.isConnecting || isBack
              ? this.renderLoadingSpinner(translate(connectingKey))
              : renderWaitingLobby(lobby)
          }
        </div>
      </div>
      ${isBack ? nothing : renderLobbyFooter(lobby)}
    `;
  }
}

function titleKey(lobby: WaitingLobby | undefined): TextKey {
  if (!lobby) return "private_lobby.title";
  // Nobody comes by a link into a lobby that the home screen offers.
  const isPublic = lobby.gameConfig ? !lobby.isPrivate : lobby.lastPublicLobbyInfo;
  return isPublic ? "public_lobby.title" : "host_modal.title";
}

declare global {
  interface HTMLElementTagNameMap {
    "join-lobby-modal": JoinLobbyModal;
  }
}
