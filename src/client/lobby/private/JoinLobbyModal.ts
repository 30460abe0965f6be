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
import { joinHooks } from "../../session/joining/joinHooks";
import { attendLobby } from "./attendLobby";
import { findLobby } from "./findLobby";
import { LobbyIdForm } from "./LobbyIdForm";
import { forgetLastLobby } from "./lastLobby";
import { createPrivateGame } from "./privateGames";
import { renderLobbyFooter, renderWaitingLobby } from "./renderWaitingLobby";
import { updateHistory } from "./updateHistory";
import { WaitingLobby } from "./WaitingLobby";
import "../../kit/widgets/CopyButton";

/** Joins a lobby by its id, and shows the player's lobby until the match begins. */
@customElement("join-lobby-modal")
export class JoinLobbyModal extends BaseModal {
  /** Receives updates of the lobby. */
  eventBus?: EventBus;

  /** When the page closes, its content must stay until the match covers it. */
  protected override readonly rendersOnlyWhenOpen = true;

  /** While this is undefined, the page shows the form for a lobby id. */
  @state() private lobby?: WaitingLobby;
  private readonly idForm = new LobbyIdForm((lobbyId) => void this.handleUrlJoin(lobbyId));
  /** Exists while the page is open, and is aborted when the page closes. */
  private attendance?: AbortController;

  override disconnectedCallback(): void {
    super.disconnectedCallback();
    this.endAttendance();
  }

  /** The router calls this without an id. The page then shows its current lobby, or the form. */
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
    this.attendance ??= attendLobby("JoinLobbyModal", this.eventBus, (update) =>
      this.lobby?.handleLobbyInfo(update),
    );
  }

  /** Closing the page leaves the lobby, unless `endAttendance` has run before. */
  protected override onClose(): void {
    if (!this.attendance) return;
    const { lobby } = this;
    this.endAttendance();
    if (lobby) this.raise("leave-lobby", { lobby: lobby.gameID });
    // The page may have failed to reach the last lobby after a reload.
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
    // If a join fails after the page has closed, `close` does not reset the address.
    updateHistory("/");
    this.close();
  }

  /** For the start of the match, in which the player stays. */
  closeWithoutLeaving(): void {
    this.endAttendance();
    this.close({ restorePlayPage: false });
  }

  /** Also closes the form, in which there is no lobby to leave. */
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
      // Stop the timeout: during the tutorial or a replay, the server does not let the player in.
      lobby.joinedAt = undefined;
      if (found.gameRecord || (await this.passTutorial(lobby))) this.raise("join-lobby", found);
    } catch (error) {
      if (lobby.signal.aborted) return;
      console.error("Error checking lobby:", error);
      this.refuse(lobbyId, "private_lobby.error");
    }
  }

  /** New players play the tutorial first. After it, this page opens again. */
  private async passTutorial(lobby: WaitingLobby): Promise<boolean> {
    const { tutorial } = joinHooks;
    const isPassed = await tutorial.ensureTutorialBeforeMultiplayer({ source: "private" });
    // The player may have opened another lobby meanwhile.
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

  /** Shows a message, and the form in which the player can correct the id. */
  private refuse(lobbyId: string, messageKey: TextKey): void {
    this.forgetLobby();
    this.showText(messageKey, "red");
    void this.updateComplete.then(() => this.idForm.setLobbyId(lobbyId));
  }

  private showText(messageKey: TextKey, color: string): void {
    showMessage(translate(messageKey), color, 3000);
  }

  // The lobby on screen.

  private startTrackingLobby(lobbyId: string): WaitingLobby {
    this.forgetLobby();
    const lobby = new WaitingLobby(lobbyId, {
      onChange: () => this.requestUpdate(),
      onEntry: () => this.handleEntry(lobby),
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

  /** The public lobby to join after the player has signed in. */
  getPendingPublicJoin(): { gameID: string; publicLobbyInfo: PublicLobbyInfo } | null {
    const { gameID, lastPublicLobbyInfo: publicLobbyInfo } = this.lobby ?? {};
    return gameID && publicLobbyInfo ? { gameID, publicLobbyInfo } : null;
  }

  /** Called when the player is in the lobby. The host of a private lobby gets another page. */
  private handleEntry(lobby: WaitingLobby): void {
    if (lobby.gameConfig?.entryFee) dispatchDocumentEvent("wallet-refresh-requested");
    if (!lobby.isPrivate) return;
    if (lobby.isHost) void this.openHostPage(lobby);
    else this.showText("private_lobby.joined_waiting", "green");
  }

  /** After a reload, brings the creator of the lobby back to the host page. */
  private async openHostPage(lobby: WaitingLobby): Promise<void> {
    try {
      // The server refuses players who are hosts only because the creator has left.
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
    // Once the match runs, the server sends no updates of the lobby.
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
  // Before the configuration arrives, only lobbies from the home screen have public lobby info.
  const isPublic = lobby.gameConfig ? !lobby.isPrivate : lobby.lastPublicLobbyInfo;
  return isPublic ? "public_lobby.title" : "host_modal.title";
}

declare global {
  interface HTMLElementTagNameMap {
    "join-lobby-modal": JoinLobbyModal;
  }
}
