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
    proposed: 30,
    refusedKeys: ["-", "+", "e"],
    isWhole: true,
    isKept: true,
  },
  {
    field: "spawnImmunity",
    labelKey: "host_modal.player_immunity_duration",
    placeholderKey: minutesKey,
    min: 0,
    max: 120,
    step: 1,
    proposed: 5,
    refusedKeys: ["-", "+", "e", "E"],
    isWhole: true,
    isKept: true,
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

const sliderPauseMs = 300;
const answerPatienceMs = 1000;
const suffixLength = 5;

/** A lobby as its host has left it for a moment. */
interface OwnLobby {
  gameID: string;
  gameConfig: GameConfig;
  clients: readonly ClientInfo[];
  lobbyCreatorClientID: string;
}

/** The page on which a player gathers friends for a match, and sets it up meanwhile. */
@customElement("host-lobby-modal")
export class HostLobbyModal extends MatchSetupModal {
  /** Brings the news of the lobby. */
  eventBus?: EventBus;

  protected override readonly textSection = "host_modal";
  protected override readonly numberCards = numberCards;
  protected override readonly toggles = toggles;
  protected override readonly mapChoice = { randomMapDivider: true };
  /** It also stays as it is until the match covers it. */
  protected override readonly drawnOnlyWhenOpen = true;

  @state() private lobbyId = "";
  /** Makes every link a new one, so that nobody sees an old picture of the lobby in a chat. */
  @state() private lobbyUrlSuffix = "";
  @state() private clients: readonly ClientInfo[] = [];
  @state() private lobbyCreatorClientID = "";

  /** From the opening of the page to its close. Whatever comes later is too late. */
  private hosting: AbortController | null = null;
  private leaveLobbyOnClose = true;
  /** The host has begun the match, but perhaps not all options are there yet. */
  @state() private isStarting = false;
  /** Forgotten once it is in force: the host may go on to change the rules in another tab. */
  private chosenConfig: Partial<GameConfig> | null = null;
  private repeatTimer?: ReturnType<typeof setTimeout>;
  private readonly sliderTimers = new Map<string, ReturnType<typeof setTimeout>>();
  private hearAnswer = () => {};

  override connectedCallback(): void {
    super.connectedCallback();
    this.id ||= "page-host-lobby";
  }

  override firstUpdated(): void {
    // The frame has been closed already, so there is nothing to ask.
    if (this.modalEl) this.modalEl.onClose = () => this.isModalOpen && this.close();
  }

  /** For a host who is in the lobby again, and finds it as it was. */
  openAgain({ gameID, gameConfig, clients, lobbyCreatorClientID }: OwnLobby): void {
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
    if (this.hosting) return;
    this.hosting = attendLobby("HostLobbyModal", this.eventBus, this.handleLobbyInfo);
    if (this.lobbyId) return;
    this.lobbyId = generateID();
    void this.createLobby(this.hosting.signal);
    void this.loadNationCount();
  }

  protected override onClose(): void {
    if (!this.hosting) return;
    console.log("Closing host lobby modal");
    this.hosting.abort();
    this.hosting = null;
    for (const timer of this.sliderTimers.values()) clearTimeout(timer);
    this.sliderTimers.clear();
    this.forgetChosenConfig();
    this.hearAnswer();
    this.isStarting = false;
    if (this.leaveLobbyOnClose) {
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

  /** The match begins, and the host is in it. */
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

  /** Somebody else has given the lobby up, like the phone's back button. */
  @onDocument("leave-lobby")
  handleLeaveLobby({ detail }: DocumentEventMap["leave-lobby"]): void {
    if (!this.hosting || (detail?.lobby && detail.lobby !== this.lobbyId)) return;
    this.leaveLobbyOnClose = false;
    this.close();
  }

  private raise(name: string, detail: object): void {
    this.dispatchEvent(new CustomEvent(name, { detail, bubbles: true, composed: true }));
  }

  // The lobby.

  private async createLobby(signal: AbortSignal): Promise<void> {
    try {
      const { gameID } = await createPrivateGame(this.lobbyId);
      signal.throwIfAborted();
      if (!isValidId(gameID)) throw new Error(`Invalid lobby ID format: ${gameID}`);
      this.lobbyId = gameID;
      crazyGames.showInviteButton(gameID);
      const url = await this.constructUrl();
      signal.throwIfAborted();
      updateHistory(url);
      this.raise("join-lobby", { gameID, source: "host" });
    } catch (error) {
      if (!signal.aborted) this.reactToFailedCreation(errorText(error));
    }
  }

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

  private async buildLobbyUrl(): Promise<string> {
    const invite = crazyGames.isOnCrazyGames() && crazyGames.createInviteLink(this.lobbyId);
    if (invite) return invite;
    const query = new URLSearchParams({ lobby: "", s: this.lobbyUrlSuffix });
    return buildGameUrl(await loadServerConfig(), this.lobbyId, query.toString());
  }

  private readonly handleLobbyInfo = ({ lobby }: LobbyInfoEvent): void => {
    if (!this.lobbyId || lobby.gameID !== this.lobbyId) return;
    this.lobbyCreatorClientID = lobby.lobbyCreatorClientID ?? "";
    if (lobby.clients) this.clients = lobby.clients;
    if (!lobby.gameConfig || !this.chosenConfig) return;
    if (!isInForce(this.chosenConfig, lobby.gameConfig)) return;
    this.forgetChosenConfig();
    this.hearAnswer();
  };

  private kickPlayer(target: string): void {
    this.raise("kick-player", { target });
  }

  async startGame(): Promise<void> {
    const signal = this.hosting?.signal;
    if (!signal || this.isStarting) return;
    this.isStarting = true;
    await this.nationCount;
    if (signal.aborted) return;
    await this.putGameConfig();
    if (signal.aborted) return;
    // The start goes another way than the options, and must not overtake them.
    await new Promise<void>((resolve) => {
      this.hearAnswer = resolve;
    });
    if (signal.aborted) return;
    // From now on the host is in the match, whatever page is on screen when it begins.
    this.leaveLobbyOnClose = false;
    const isStarting = await startPrivateGame(this.lobbyId);
    if (isStarting || signal.aborted) return;
    this.leaveLobbyOnClose = true;
    this.isStarting = false;
  }

  // The match.

  /** Sends the options, unless the page was closed meanwhile. */
  private async putGameConfig(): Promise<void> {
    const signal = this.hosting?.signal;
    const url = await this.constructUrl();
    if (!signal || signal.aborted) return;
    updateHistory(url);
    this.chosenConfig = hostGameConfig(this.options);
    this.sendConfig();
  }

  /** Again and again, until the server says that these are the rules: a line loses things. */
  private sendConfig(): void {
    clearTimeout(this.repeatTimer);
    this.repeatTimer = setTimeout(() => this.sendConfig(), answerPatienceMs);
    if (this.chosenConfig) this.raise("update-game-config", { config: this.chosenConfig });
  }

  private forgetChosenConfig(): void {
    clearTimeout(this.repeatTimer);
    this.chosenConfig = null;
  }

  protected override change(changes: Partial<MatchOptions>): void {
    super.change(changes);
    void this.putGameConfig();
  }

  protected override moveSlider(field: "bots" | "nations", value: number): void {
    super.moveSlider(field, value);
    clearTimeout(this.sliderTimers.get(field));
    this.sliderTimers.set(
      field,
      setTimeout(() => void this.putGameConfig(), sliderPauseMs),
    );
  }

  protected override async chooseMap(map: GameMapType, isRandom: boolean): Promise<void> {
    const { hosting } = this;
    await super.chooseMap(map, isRandom);
    if (hosting === this.hosting) void this.putGameConfig();
  }

  override render() {
    return this.renderPage(
      {
        title: translate("host_modal.title"),
        onBack: () => {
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

function randomSuffix(): string {
  const draw = () => suffixCharacters[Math.floor(Math.random() * suffixCharacters.length)];
  return Array.from({ length: suffixLength }, draw).join("");
}

/** Whether the server has taken over what was sent. */
function isInForce(sent: Partial<GameConfig>, config: GameConfig): boolean {
  const taken = new Map<string, unknown>(Object.entries(config));
  return Object.entries(sent).every(
    ([field, value]) => JSON.stringify(value ?? null) === JSON.stringify(taken.get(field) ?? null),
  );
}

declare global {
  interface HTMLElementTagNameMap {
    "host-lobby-modal": HostLobbyModal;
  }
}
