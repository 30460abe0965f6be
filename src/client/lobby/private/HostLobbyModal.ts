import { html } from "lit";
import { customElement, state } from "lit/decorators.js";
import type { ClientInfo } from "../../../protocol/connection/lobby";
import { isValidId } from "../../../protocol/fieldSchemas";
import { generateID } from "../../../protocol/generateID";
import type { GameMapType } from "../../../protocol/maps";
import type { GameConfig } from "../../../protocol/match/gameConfig";
import { GameMode } from "../../../protocol/vocabulary";
import { loadServerConfig } from "../../api/config/loadServerConfig";
import { errorText } from "../../api/http/networkFailure";
import { buildGameUrl } from "../../api/routing/serviceUrls";
import { emitAuthFailure } from "../../api/telemetry/authFailures";
import type { EventBus } from "../../foundation/EventBus";
import { isAppMode } from "../../foundation/page/runtimeConfig";
import { showMessage } from "../../foundation/page/showMessage";
import { crazyGames } from "../../foundation/platform/crazyGames";
import { UserSettings } from "../../foundation/settings/UserSettings";
import { translate } from "../../foundation/text/translate";
import { BaseModal } from "../../kit/modal/BaseModal";
import { renderModalHeader } from "../../kit/modal/renderModalHeader";
import { acquireScreenWakeLock, releaseScreenWakeLock } from "../../session/device/screenWakeLock";
import { showForcedSignInPrompt } from "../../session/joining/signInPrompts";
import { LobbyInfoEvent } from "../../session/match/LobbyInfoEvent";
import { cachedMapLoader } from "../../session/stores/cachedMapLoader";
import { prefetchMap } from "../../session/stores/prefetchMap";
import {
  botsForCompactMap,
  compactNationCount,
  MOST_COMPUTER_PLAYERS,
  nationsForCompactMap,
} from "../options/computerPlayers";
import type {
  GameConfigSettingsData,
  GameConfigSettingsEvent,
} from "../options/GameConfigSettingsData";
import { pickRandomMap } from "../options/pickRandomMap";
import { toggleDisabledUnit } from "../options/toggleDisabledUnit";
import { renderHostCards } from "./hostCards";
import { type HostOptions, hostDefaults, hostGameConfig } from "./hostOptions";
import { createPrivateGame, startPrivateGame } from "./privateGames";
import { renderStartButton } from "./renderStartButton";
import "../../kit/widgets/CopyButton";
import "../options/GameConfigSettings";
import "./LobbyPlayerView";

/** The switches of the panel, in their order. */
const toggles = {
  "host_modal.instant_build": "instantBuild",
  "host_modal.water_nukes": "waterNukes",
  "host_modal.random_spawn": "randomSpawn",
  "host_modal.donate_gold": "donateGold",
  "host_modal.donate_troops": "donateTroops",
  "host_modal.infinite_gold": "infiniteGold",
  "host_modal.infinite_troops": "infiniteTroops",
  "host_modal.compact_map": "compactMap",
} as const;

const sliderPauseMs = 300;
const answerPatienceMs = 1000;
const suffixLength = 5;

/** The page on which a player gathers friends for a match, and sets it up meanwhile. */
@customElement("host-lobby-modal")
export class HostLobbyModal extends BaseModal {
  /** Brings the news of the lobby. */
  eventBus?: EventBus;

  @state() private options: HostOptions = { ...hostDefaults };
  @state() private lobbyId = "";
  /** Makes every link a new one, so that nobody sees an old picture of the lobby in a chat. */
  @state() private lobbyUrlSuffix = "";
  @state() private clients: readonly ClientInfo[] = [];
  @state() private lobbyCreatorClientID = "";

  /** From the opening of the page to its close. Whatever comes later is too late. */
  private hosting: AbortController | null = null;
  private leaveLobbyOnClose = true;
  private readonly sliderTimers = new Map<string, ReturnType<typeof setTimeout>>();
  private hearAnswer: ((config: GameConfig) => void) | null = null;

  override connectedCallback(): void {
    super.connectedCallback();
    this.id ||= "page-host-lobby";
    document.addEventListener("leave-lobby", this.handleLeaveLobby);
  }

  override disconnectedCallback(): void {
    super.disconnectedCallback();
    document.removeEventListener("leave-lobby", this.handleLeaveLobby);
  }

  override firstUpdated(): void {
    // The frame has been closed already, so there is nothing to ask.
    if (this.modalEl) this.modalEl.onClose = () => this.isModalOpen && this.close();
  }

  protected override onOpen(): void {
    if (this.hosting) return;
    this.hosting = new AbortController();
    void acquireScreenWakeLock();
    if (this.eventBus) this.eventBus.on(LobbyInfoEvent, this.handleLobbyInfo);
    else console.warn("HostLobbyModal: eventBus not set, cannot subscribe to lobby updates");
    this.lobbyId = generateID();
    void this.createLobby(this.hosting.signal);
    void this.loadNationCount();
  }

  protected override onClose(): void {
    if (!this.hosting) return;
    console.log("Closing host lobby modal");
    this.hosting.abort();
    this.hosting = null;
    releaseScreenWakeLock();
    this.eventBus?.off(LobbyInfoEvent, this.handleLobbyInfo);
    for (const timer of this.sliderTimers.values()) clearTimeout(timer);
    this.sliderTimers.clear();
    if (this.leaveLobbyOnClose) {
      this.leaveLobby();
      this.updateHistory("/");
    }
    crazyGames.hideInviteButton();
    this.options = { ...hostDefaults };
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
  private readonly handleLeaveLobby = ({ detail }: DocumentEventMap["leave-lobby"]): void => {
    if (!this.hosting || (detail?.lobby && detail.lobby !== this.lobbyId)) return;
    this.leaveLobbyOnClose = false;
    this.close();
  };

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
      this.updateHistory(url);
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

  private updateHistory(url: string): void {
    if (crazyGames.isOnCrazyGames() || isAppMode()) return;
    const isHidden = url !== "/" && !new UserSettings().lobbyIdVisibility();
    history.replaceState(history.state, "", isHidden ? "/streamer-mode" : url);
  }

  private readonly handleLobbyInfo = ({ lobby }: LobbyInfoEvent): void => {
    if (!this.lobbyId || lobby.gameID !== this.lobbyId) return;
    this.lobbyCreatorClientID = lobby.lobbyCreatorClientID ?? "";
    if (lobby.clients) this.clients = lobby.clients;
    if (lobby.gameConfig) this.hearAnswer?.(lobby.gameConfig);
  };

  private kickPlayer(target: string): void {
    this.raise("kick-player", { target });
  }

  async startGame(): Promise<void> {
    const signal = this.hosting?.signal;
    const config = await this.putGameConfig();
    // The start goes another way than the options, and must not overtake them.
    if (config) await this.untilAnswered(config);
    if (!signal || signal.aborted) return;
    // From now on the host is in the match, whatever page is on screen when it begins.
    this.leaveLobbyOnClose = false;
    const isStarting = await startPrivateGame(this.lobbyId);
    if (!isStarting && !signal.aborted) this.leaveLobbyOnClose = true;
  }

  private untilAnswered(sent: Partial<GameConfig>): Promise<void> {
    return new Promise((resolve) => {
      const finish = () => {
        clearTimeout(timer);
        this.hearAnswer = null;
        resolve();
      };
      const timer = setTimeout(finish, answerPatienceMs);
      this.hearAnswer = (config) => {
        if (isInForce(sent, config)) finish();
      };
    });
  }

  // The match.

  /** Sends the options, unless the page was closed meanwhile. */
  private async putGameConfig(): Promise<Partial<GameConfig> | null> {
    const signal = this.hosting?.signal;
    const url = await this.constructUrl();
    if (!signal || signal.aborted) return null;
    this.updateHistory(url);
    const config = hostGameConfig(this.options);
    this.raise("update-game-config", { config });
    return config;
  }

  private change(changes: Partial<HostOptions>): void {
    this.options = { ...this.options, ...changes };
    void this.putGameConfig();
  }

  private async chooseMap(selectedMap: GameMapType, useRandomMap: boolean): Promise<void> {
    const signal = this.hosting?.signal;
    this.options = { ...this.options, selectedMap, useRandomMap };
    // The match loads whatever is missing by then.
    prefetchMap(selectedMap).catch(() => {});
    await this.loadNationCount();
    if (signal === this.hosting?.signal) void this.putGameConfig();
  }

  private async loadNationCount(): Promise<void> {
    const map = this.options.selectedMap;
    try {
      const { nations } = await cachedMapLoader.getMapData(map).manifest();
      if (this.options.selectedMap !== map) return;
      const defaultNationCount = nations.length;
      const count = this.options.compactMap
        ? compactNationCount(defaultNationCount)
        : defaultNationCount;
      this.options = { ...this.options, defaultNationCount, nations: count };
    } catch (error) {
      console.warn("Failed to load nation count", error);
    }
  }

  private readonly chooseMode = (gameMode: GameMode): void => {
    const isTeamGame = gameMode === GameMode.Team;
    this.change({ gameMode, donateGold: isTeamGame, donateTroops: isTeamGame });
  };

  /** A slider passes many values on its way. */
  private moveSlider(field: "bots" | "nations", value: number): void {
    if (!(value >= 0 && value <= MOST_COMPUTER_PLAYERS)) return;
    this.options = { ...this.options, [field]: value };
    clearTimeout(this.sliderTimers.get(field));
    this.sliderTimers.set(
      field,
      setTimeout(() => void this.putGameConfig(), sliderPauseMs),
    );
  }

  private readonly handleToggle = ({
    detail: { labelKey, checked },
  }: GameConfigSettingsEvent<"option-toggle-changed">): void => {
    const field = Object.entries(toggles).find(([key]) => key === labelKey)?.[1];
    if (!field) return;
    const { bots, nations, defaultNationCount } = this.options;
    if (field !== "compactMap") this.change({ [field]: checked });
    else {
      this.change({
        compactMap: checked,
        bots: botsForCompactMap(bots, checked),
        nations: nationsForCompactMap(nations, defaultNationCount, checked),
      });
    }
  };

  private get settings(): GameConfigSettingsData {
    const { options } = this;
    return {
      map: {
        selected: options.selectedMap,
        useRandom: options.useRandomMap,
        randomMapDivider: true,
      },
      difficulty: { selected: options.selectedDifficulty, disabled: options.nations === 0 },
      gameMode: { selected: options.gameMode },
      teamCount: { selected: options.teamCount },
      options: {
        titleKey: "host_modal.options_title",
        bots: {
          value: options.bots,
          labelKey: "host_modal.bots",
          disabledKey: "host_modal.bots_disabled",
        },
        nations: {
          value: options.nations,
          defaultValue: options.defaultNationCount,
          labelKey: "host_modal.nations",
          disabledKey: "host_modal.nations_disabled",
        },
        toggles: Object.entries(toggles).map(([labelKey, field]) => ({
          labelKey,
          checked: options[field],
        })),
        inputCards: renderHostCards(options, (changes) => this.change(changes)),
      },
      unitTypes: { titleKey: "host_modal.enables_title", disabledUnits: options.disabledUnits },
    };
  }

  override render() {
    const page = html`
      <div class=${this.modalContainerClass}>
        ${renderModalHeader({
          title: translate("host_modal.title"),
          onBack: () => {
            this.leaveLobbyOnClose = true;
            this.close();
          },
          ariaLabel: translate("common.back"),
          rightContent: html`
            <copy-button
              dir="ltr"
              .lobbyId=${this.lobbyId}
              .lobbySuffix=${this.lobbyUrlSuffix}
              include-lobby-query
            ></copy-button>
          `,
        })}
        <div class="app-page-scroll min-h-0 flex-1 overflow-y-auto p-4 lg:p-6">
          <div class="mx-auto flex max-w-5xl flex-col gap-8">
            ${this.renderSettings()}
            <lobby-player-view
              .gameMode=${this.options.gameMode}
              .clients=${this.clients}
              .lobbyCreatorClientID=${this.lobbyCreatorClientID}
              .currentClientID=${this.lobbyCreatorClientID}
              .teamCount=${this.options.teamCount}
              .nationCount=${this.options.nations}
              .onKickPlayer=${(clientID: string) => this.kickPlayer(clientID)}
            ></lobby-player-view>
          </div>
        </div>
        <footer class="app-sticky-action-footer border-t border-white/10 bg-page/60">
          <div class="mx-auto max-w-5xl px-4 pt-4 lg:px-6">
            ${renderStartButton(this.clients.length, () => void this.startGame())}
          </div>
        </footer>
      </div>
    `;
    return this.inline ? page : html`<o-modal hideHeader hideCloseButton>${page}</o-modal>`;
  }

  private renderSettings() {
    return html`
      <game-config-settings
        .settings=${this.settings}
        @map-selected=${({ detail }: GameConfigSettingsEvent<"map-selected">) =>
          this.chooseMap(detail.map, false)}
        @random-map-selected=${() => this.chooseMap(pickRandomMap(), true)}
        @difficulty-selected=${({ detail }: GameConfigSettingsEvent<"difficulty-selected">) =>
          this.change({ selectedDifficulty: detail.difficulty })}
        @game-mode-selected=${({ detail }: GameConfigSettingsEvent<"game-mode-selected">) =>
          this.chooseMode(detail.mode)}
        @team-count-selected=${({ detail }: GameConfigSettingsEvent<"team-count-selected">) =>
          this.change({ teamCount: detail.count })}
        @option-toggle-changed=${this.handleToggle}
        @unit-toggle-changed=${({ detail }: GameConfigSettingsEvent<"unit-toggle-changed">) =>
          this.change({
            disabledUnits: toggleDisabledUnit(
              this.options.disabledUnits,
              detail.unit,
              detail.checked,
            ),
          })}
        @bots-changed=${({ detail }: GameConfigSettingsEvent<"bots-changed">) =>
          this.moveSlider("bots", detail.value)}
        @nations-changed=${({ detail }: GameConfigSettingsEvent<"nations-changed">) =>
          this.moveSlider("nations", detail.value)}
      ></game-config-settings>
    `;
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
