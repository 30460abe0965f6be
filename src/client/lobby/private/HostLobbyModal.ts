/*
 * Lets a host create a private lobby or return to one, share its link, set the options and start
 * the match. `onOpen` creates a lobby unless `openAgain` has already set an id. Changed options go
 * through `putGameConfig`, which raises them as an event and repeats it until a lobby update shows
 * that the server has them. `startGame` waits for the same confirmation before it requests the
 * start. The `hosting` controller exists while the page is open, and asynchronous steps check its
 * signal after waiting. `onClose` aborts it and resets the state for the next lobby.
 */
import { html } from "lit";
import { customElement, state } from "lit/decorators.js";
import type { ClientInfo } from "../../../protocol/connection/lobby";
import { isValidId } from "../../../protocol/fieldSchemas";
import { generateID } from "../../../protocol/generateID";
import type { GameMapType } from "../../../protocol/maps";
import type { GameConfig } from "../../../protocol/match/gameConfig";
import { loadServerConfig } from "../../api/config/loadServerConfig";
import { errorText } from "../../api/http/networkFailure";
import { buildGameUrl } from "../../api/routing/serviceUrls";
import { emitAuthFailure } from "../../api/telemetry/authFailures";
import type { EventBus } from "../../foundation/EventBus";
import { showMessage } from "../../foundation/page/showMessage";
import { crazyGames } from "../../foundation/platform/crazyGames";
import { translate } from "../../foundation/text/translate";
import { onDocument } from "../../kit/pageListeners";
import { showForcedSignInPrompt } from "../../session/joining/signInPrompts";
import type { LobbyInfoEvent } from "../../session/match/LobbyInfoEvent";
import { MatchSetupModal, type Toggle } from "../options/MatchSetupModal";
import { defaultOptions, type MatchOptions } from "../options/matchOptions";
import { goldCards, type NumberCard } from "../options/numberCards";
import { attendLobby } from "./attendLobby";
import { hostGameConfig, hostOptions } from "./hostOptions";
import { createPrivateGame, startPrivateGame } from "./privateGames";
import { renderStartButton } from "./renderStartButton";
import { updateHistory } from "./updateHistory";
import "../../kit/widgets/CopyButton";
import "./LobbyPlayerView";

const minutesKey = "host_modal.mins_placeholder";

const numberCards: readonly NumberCard[] = [
  {
    field: "maxTimer",
    labelKey: "host_modal.max_timer",
    placeholderKey: minutesKey,
    min: 1,
    max: 120,
    defaultValue: 30,
    refusedKeys: ["-", "+", "e"],
    isWhole: true,
    keepsLastValid: true,
  },
  {
    field: "spawnImmunity",
    labelKey: "host_modal.player_immunity_duration",
    placeholderKey: minutesKey,
    min: 0,
    max: 120,
    step: 1,
    defaultValue: 5,
    refusedKeys: ["-", "+", "e", "E"],
    isWhole: true,
    keepsLastValid: true,
  },
  ...goldCards,
];

const toggles: readonly Toggle[] = [
  { labelKey: "host_modal.instant_build", field: "instantBuild" },
  { labelKey: "host_modal.water_nukes", field: "waterNukes" },
  { labelKey: "host_modal.random_spawn", field: "randomSpawn" },
  { labelKey: "host_modal.donate_gold", field: "donateGold" },
  { labelKey: "host_modal.donate_troops", field: "donateTroops" },
  { labelKey: "host_modal.infinite_gold", field: "infiniteGold" },
  { labelKey: "host_modal.infinite_troops", field: "infiniteTroops" },
  { labelKey: "host_modal.compact_map", field: "compactMap" },
];

const sliderDelayMs = 300;
/**
 * An unconfirmed configuration is raised again after each such interval.
 */
const resendDelayMs = 1000;
const suffixLength = 5;

/** A lobby that its host opens again after a reload. */
interface OwnLobby {
  gameID: string;
  gameConfig: GameConfig;
  clients: readonly ClientInfo[];
  lobbyCreatorClientID: string;
}

/** The page on which the host of a private lobby waits for players and sets up the match. */
@customElement("host-lobby-modal")
export class HostLobbyModal extends MatchSetupModal {
  /** Receives updates of the lobby. */
  eventBus?: EventBus;

  protected override readonly textSection = "host_modal";
  protected override readonly numberCards = numberCards;
  protected override readonly toggles = toggles;
  protected override readonly mapChoice = { randomMapDivider: true };
  /** When the page closes, its content must stay until the match covers it. */
  protected override readonly rendersOnlyWhenOpen = true;

  /**
   * Empty while there is no lobby, which is how `onOpen` knows that it must create one. A new
   * lobby first has the id generated here, then the one in the server's answer.
   */
  @state() private lobbyId = "";
  /** Makes each link unique, so that chat apps show no outdated preview of the lobby. */
  @state() private lobbyUrlSuffix = "";
  @state() private clients: readonly ClientInfo[] = [];
  @state() private lobbyCreatorClientID = "";

  /** Aborted when the page closes, so that later answers have no effect. */
  private hosting: AbortController | null = null;
  /**
   * Whether `onClose` also leaves the lobby and resets the address. It is false if the host stays
   * for the match or has already left, and true again once `onClose` has finished.
   */
  private leaveLobbyOnClose = true;
  /** The host has started the match, but the server may not have all options yet. */
  @state() private isStarting = false;
  /** Null once the server has confirmed it, since the host may then change it in another tab. */
  private pendingConfig: Partial<GameConfig> | null = null;
  private repeatTimer?: ReturnType<typeof setTimeout>;
  /**
   * One timer for each slider, so that moving one does not cancel the pending send of the other.
   */
  private readonly sliderTimers = new Map<string, ReturnType<typeof setTimeout>>();
  /**
   * Ends the wait in `startGame`, and does nothing before the first start. Later calls are
   * harmless, because a promise settles only once.
   */
  private onConfigConfirmed = () => {};

  override connectedCallback(): void {
    super.connectedCallback();
    // Keeps an id that the markup has already set.
    this.id ||= "page-host-lobby";
  }

  override firstUpdated(): void {
    // The frame has already closed, so this must not ask the player for confirmation.
    if (this.modalEl) this.modalEl.onClose = () => this.isModalOpen && this.close();
  }

  /** For a host who has rejoined the lobby. Shows its current options and players. */
  openAgain({ gameID, gameConfig, clients, lobbyCreatorClientID }: OwnLobby): void {
    // The id must be set before the page opens, or `onOpen` would create a second lobby.
    this.lobbyId = gameID;
    this.lobbyUrlSuffix = randomSuffix();
    this.clients = clients;
    this.lobbyCreatorClientID = lobbyCreatorClientID;
    this.options = hostOptions(gameConfig);
    this.open();
    crazyGames.showInviteButton(gameID);
    void this.loadNationCount(gameConfig.nations);
  }

  protected override onOpen(): void {
    // A repeated call while the page is open must neither listen twice nor create another lobby.
    if (this.hosting) return;
    this.hosting = attendLobby("HostLobbyModal", this.eventBus, this.handleLobbyInfo);
    if (this.lobbyId) return;
    this.lobbyId = generateID();
    // Not awaited, so the page appears at once. The signal tells the method if the page closes
    // before the server answers.
    void this.createLobby(this.hosting.signal);
    void this.loadNationCount();
  }

  protected override onClose(): void {
    // Without an open page there is nothing to end, so a repeated call neither leaves twice nor
    // resets the address.
    if (!this.hosting) return;
    console.log("Closing host lobby modal");
    this.hosting.abort();
    this.hosting = null;
    for (const timer of this.sliderTimers.values()) clearTimeout(timer);
    this.sliderTimers.clear();
    this.forgetPendingConfig();
    // Releases a `startGame` that still waits for the confirmation. It then finds its signal
    // aborted and returns without starting the match.
    this.onConfigConfirmed();
    this.isStarting = false;
    if (this.leaveLobbyOnClose) {
      // Must run before the id is cleared below. The event also reaches `handleLeaveLobby`, which
      // ignores it because `hosting` is already null.
      this.leaveLobby();
      updateHistory("/");
    }
    crazyGames.hideInviteButton();
    this.options = { ...defaultOptions };
    this.lobbyId = "";
    this.clients = [];
    this.lobbyCreatorClientID = "";
    this.leaveLobbyOnClose = true;
  }

  /** For the start of the match, in which the host stays. */
  closeWithoutLeaving(): void {
    this.leaveLobbyOnClose = false;
    this.close({ restorePlayPage: false });
  }

  override confirmBeforeClose(): boolean {
    return confirm(translate("host_modal.leave_confirmation"));
  }

  leaveLobby(): void {
    if (this.lobbyId) this.raise("leave-lobby", { lobby: this.lobbyId });
  }

  /** Closes the page if other code leaves the lobby, such as that of the phone's back button. */
  @onDocument("leave-lobby")
  handleLeaveLobby({ detail }: DocumentEventMap["leave-lobby"]): void {
    // An event without a lobby id applies to the current lobby. One that names a different lobby
    // is ignored.
    if (!this.hosting || (detail?.lobby && detail.lobby !== this.lobbyId)) return;
    // The lobby has already been left, so closing must not raise the event a second time.
    this.leaveLobbyOnClose = false;
    this.close();
  }

  /**
   * The event bubbles and crosses shadow roots, so listeners on the document receive it.
   */
  private raise(name: string, detail: object): void {
    this.dispatchEvent(new CustomEvent(name, { detail, bubbles: true, composed: true }));
  }

  // The lobby.

  private async createLobby(signal: AbortSignal): Promise<void> {
    // Each wait is followed by a check of the signal. If the page has closed, the check throws and
    // the catch block stays silent, so a late answer changes neither the address nor the next
    // lobby.
    try {
      const { gameID } = await createPrivateGame(this.lobbyId);
      signal.throwIfAborted();
      // The id goes into the link and the join event, so a malformed one ends the creation here.
      if (!isValidId(gameID)) throw new Error(`Invalid lobby ID format: ${gameID}`);
      this.lobbyId = gameID;
      crazyGames.showInviteButton(gameID);
      const url = await this.constructUrl();
      signal.throwIfAborted();
      updateHistory(url);
      // Comes last, because the lobby must exist on the server before its host can join it.
      this.raise("join-lobby", { gameID, source: "host" });
    } catch (error) {
      if (!signal.aborted) this.reactToFailedCreation(errorText(error));
    }
  }

  /**
   * Recognises a missing sign-in by the wording of the error, so these texts must match what the
   * server sends. In that case the page stays open behind the prompt. Any other failure shows a
   * message and closes the page.
   */
  private reactToFailedCreation(message: string): void {
    if (message.includes("JWT required") || message.includes("sign in")) {
      emitAuthFailure("host_auth_failure", { message });
      showForcedSignInPrompt({});
      return;
    }
    showMessage(translate("private_lobby.create_failed"), "red", 4000);
    this.close();
  }

  private async constructUrl(): Promise<string> {
    this.lobbyUrlSuffix = randomSuffix();
    return this.buildLobbyUrl();
  }

  /**
   * Prefers an invite link on CrazyGames and otherwise builds a link to the game. With the suffix
   * "ab12c", the query is "lobby=&s=ab12c".
   */
  private async buildLobbyUrl(): Promise<string> {
    const invite = crazyGames.isOnCrazyGames() && crazyGames.createInviteLink(this.lobbyId);
    if (invite) return invite;
    const query = new URLSearchParams({ lobby: "", s: this.lobbyUrlSuffix });
    return buildGameUrl(await loadServerConfig(), this.lobbyId, query.toString());
  }

  /**
   * An arrow function, since `onOpen` passes it on as a callback and it needs `this`. It takes
   * over the creator and players from each update of this lobby, then checks whether the update
   * confirms the pending options.
   */
  private readonly handleLobbyInfo = ({ lobby }: LobbyInfoEvent): void => {
    if (!this.lobbyId || lobby.gameID !== this.lobbyId) return;
    this.lobbyCreatorClientID = lobby.lobbyCreatorClientID ?? "";
    // An update without a player list keeps the current one.
    if (lobby.clients) this.clients = lobby.clients;
    if (!lobby.gameConfig || !this.pendingConfig) return;
    // The update may still show older options. In that case the configuration stays pending and
    // the repeats go on.
    if (!isConfirmed(this.pendingConfig, lobby.gameConfig)) return;
    this.forgetPendingConfig();
    this.onConfigConfirmed();
  };

  private kickPlayer(target: string): void {
    this.raise("kick-player", { target });
  }

  /**
   * Sends the options, waits for their confirmation and only then requests the start. Closing the
   * page ends the process at the next check of the signal, which is why the signal is taken at the
   * beginning.
   */
  async startGame(): Promise<void> {
    const signal = this.hosting?.signal;
    if (!signal || this.isStarting) return;
    // Set before the first wait, so that a second click cannot start the match twice.
    this.isStarting = true;
    await this.putGameConfig();
    if (signal.aborted) return;
    // The start is an HTTP request. It must not overtake the options, which use the WebSocket.
    await new Promise<void>((resolve) => {
      this.onConfigConfirmed = resolve;
    });
    if (signal.aborted) return;
    // From now on, closing the page must not leave the lobby, because its match is starting.
    this.leaveLobbyOnClose = false;
    const isStarting = await startPrivateGame(this.lobbyId);
    if (isStarting || signal.aborted) return;
    // The start was refused while the page is still open. Both flags go back, so that the host can
    // try again and closing leaves the lobby as usual.
    this.leaveLobbyOnClose = true;
    this.isStarting = false;
  }

  // The match.

  /** Sends the options, unless the page has been closed meanwhile. */
  private async putGameConfig(): Promise<void> {
    // Taken before the waits. If the page is closed and opened again meanwhile, this call still
    // sees its own aborted signal and does not send into the new lobby.
    const signal = this.hosting?.signal;
    const url = await this.constructUrl();
    // Until the map is loaded, the options contain no nations.
    await this.nationCount;
    if (!signal || signal.aborted) return;
    updateHistory(url);
    // Read after the waits, so that overlapping calls all send the latest options instead of those
    // at the time of the call.
    this.pendingConfig = hostGameConfig(this.options);
    this.sendConfig();
  }

  /** Repeats until the server has confirmed the options, since messages can get lost. */
  private sendConfig(): void {
    // Replaces the timer of an earlier call, so that only one chain of repeats runs.
    clearTimeout(this.repeatTimer);
    this.repeatTimer = setTimeout(() => this.sendConfig(), resendDelayMs);
    if (this.pendingConfig) this.raise("update-game-config", { config: this.pendingConfig });
  }

  /**
   * Stopping the timer is essential, because `sendConfig` sets it again even if nothing is
   * pending.
   */
  private forgetPendingConfig(): void {
    clearTimeout(this.repeatTimer);
    this.pendingConfig = null;
  }

  protected override change(changes: Partial<MatchOptions>): void {
    super.change(changes);
    void this.putGameConfig();
  }

  /**
   * Waits for a pause in the movement before sending. If the slider moves at 0, 100 and 200 ms,
   * the first two timers are cancelled and the options are sent once, at about 500 ms.
   */
  protected override moveSlider(field: "bots" | "nations", value: number): void {
    super.moveSlider(field, value);
    clearTimeout(this.sliderTimers.get(field));
    this.sliderTimers.set(
      field,
      setTimeout(() => void this.putGameConfig(), sliderDelayMs),
    );
  }

  protected override async chooseMap(map: GameMapType, isRandom: boolean): Promise<void> {
    const { hosting } = this;
    await super.chooseMap(map, isRandom);
    // The page may have closed, or opened for another lobby, while the map was loading. Comparing
    // the controllers covers both cases, since each opening has its own.
    if (hosting === this.hosting) void this.putGameConfig();
  }

  override render() {
    return this.renderPage(
      {
        title: translate("host_modal.title"),
        onBack: () => {
          // The back button means leaving, even if a start in progress has already cleared the
          // flag.
          this.leaveLobbyOnClose = true;
          this.close();
        },
        rightContent: html`
          <copy-button
            dir="ltr"
            .lobbyId=${this.lobbyId}
            .lobbySuffix=${this.lobbyUrlSuffix}
            include-lobby-query
          ></copy-button>
        `,
      },
      html`
        <div class="app-page-scroll min-h-0 flex-1 overflow-y-auto p-4 lg:p-6">
          <div class="mx-auto flex max-w-5xl flex-col gap-8">
            <lobby-player-view
              .gameMode=${this.options.gameMode}
              .clients=${this.clients}
              .lobbyCreatorClientID=${this.lobbyCreatorClientID}
              .currentClientID=${this.lobbyCreatorClientID}
              .teamCount=${this.options.teamCount}
              .nationCount=${this.options.nations}
              .onKickPlayer=${(clientID: string) => this.kickPlayer(clientID)}
            ></lobby-player-view>
            ${this.renderSettings()}
          </div>
        </div>
        <footer class="app-sticky-action-footer border-t border-white/10 bg-page/60">
          <div class="mx-auto max-w-5xl px-4 pt-4 lg:px-6">
            ${renderStartButton(this.clients.length, () => void this.startGame(), this.isStarting)}
          </div>
        </footer>
      `,
    );
  }
}

const suffixCharacters = "abcdefghijklmnopqrstuvwxyz0123456789";

/**
 * Draws each character independently from 36, which gives 36^5 or about 60 million suffixes.
 */
function randomSuffix(): string {
  const draw = () => suffixCharacters[Math.floor(Math.random() * suffixCharacters.length)];
  return Array.from({ length: suffixLength }, draw).join("");
}

/** Whether the server's configuration contains everything that was sent. */
function isConfirmed(sent: Partial<GameConfig>, config: GameConfig): boolean {
  // Compares in one direction only, so further fields in the server's configuration do not matter.
  // Undefined, null and missing values count as equal, because JSON drops undefined fields on the
  // way: a sent `maxTimer` of undefined is confirmed by a configuration without `maxTimer`.
  // Comparing the JSON texts matches lists by content, but their order counts, so ["a", "b"] is
  // not confirmed by ["b", "a"].
  const confirmedFields = new Map<string, unknown>(Object.entries(config));
  return Object.entries(sent).every(
    ([field, value]) =>
      JSON.stringify(value ?? null) === JSON.stringify(confirmedFields.get(field) ?? null),
  );
}

declare global {
  interface HTMLElementTagNameMap {
    "host-lobby-modal": HostLobbyModal;
  }
}
