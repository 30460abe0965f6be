import { html, nothing } from "lit";
import { customElement, state } from "lit/decorators.js";
import { generateID } from "../../../protocol/generateID";
import type { GameMapType } from "../../../protocol/maps";
import type { GameStartInfo } from "../../../protocol/match/gameStart";
import type { UserMeResponse } from "../../../protocol/services/account";
import { currentGuestUsername, findGuestUsernameInput } from "../../account/name/guestName";
import { hasLinkedAccount } from "../../api/services/userMe";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { hasParityCapability, isAppMode } from "../../foundation/page/runtimeConfig";
import { showMessage } from "../../foundation/page/showMessage";
import { crazyGames } from "../../foundation/platform/crazyGames";
import { showPage } from "../../foundation/showPage";
import { translate } from "../../foundation/text/translate";
import { BaseModal } from "../../kit/modal/BaseModal";
import { renderModalHeader } from "../../kit/modal/renderModalHeader";
import type { JoinLobbyDetail } from "../../session/JoinLobbyDetail";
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
  MapWins,
} from "../options/GameConfigSettingsData";
import {
  parseOptionalNumber,
  readDecimalInput,
  readIntegerInput,
  suppressKeys,
} from "../options/numberFields";
import { pickRandomMap } from "../options/pickRandomMap";
import { toggleDisabledUnit } from "../options/toggleDisabledUnit";
import { readMapWins } from "./readMapWins";
import {
  hasOptionsChanged,
  type SoloOptions,
  singlePlayerDefaults,
  soloGameConfig,
} from "./soloOptions";
import "../../kit/widgets/OButton";
import "../../account/profile/achievementsFilter";
import "../options/GameConfigSettings";

const toggleFields = [
  "instantBuild",
  "waterNukes",
  "randomSpawn",
  "infiniteGold",
  "infiniteTroops",
  "compactMap",
] as const;
type ToggleField = (typeof toggleFields)[number];

const toggleLabelKeys: Record<ToggleField, string> = {
  instantBuild: "single_modal.instant_build",
  waterNukes: "single_modal.water_nukes",
  randomSpawn: "single_modal.random_spawn",
  infiniteGold: "single_modal.infinite_gold",
  infiniteTroops: "single_modal.infinite_troops",
  compactMap: "single_modal.compact_map",
};

interface NumberCard {
  field: "maxTimer" | "goldMultiplier" | "startingGold";
  labelKey: string;
  inputId: string;
  min: number;
  max: number;
  step?: "any";
  proposed: number;
}

const maxTimerInputId = "end-timer-value";

const numberCards: readonly NumberCard[] = [
  {
    field: "maxTimer",
    labelKey: "single_modal.max_timer",
    inputId: maxTimerInputId,
    min: 1,
    max: 120,
    proposed: 30,
  },
  {
    field: "goldMultiplier",
    labelKey: "single_modal.gold_multiplier",
    inputId: "gold-multiplier-value",
    min: 0.1,
    max: 1000,
    step: "any",
    proposed: 2,
  },
  {
    field: "startingGold",
    labelKey: "single_modal.starting_gold",
    inputId: "starting-gold-value",
    min: 0.1,
    max: 1000,
    step: "any",
    proposed: 5,
  },
];

/** The page on which a player sets up a match against the computer alone. */
@customElement("single-player-modal")
export class SinglePlayerModal extends BaseModal {
  @state() private options: SoloOptions = { ...singlePlayerDefaults };
  @state() private showAchievements = false;
  @state() private mapWins: MapWins = new Map();
  @state() private userMeResponse: UserMeResponse | false = false;
  @state() private starting = false;

  override connectedCallback(): void {
    super.connectedCallback();
    document.addEventListener("userMeResponse", this.handleUserMe);
    void this.loadNationCount();
  }

  override disconnectedCallback(): void {
    super.disconnectedCallback();
    document.removeEventListener("userMeResponse", this.handleUserMe);
  }

  protected override onOpen(): void {
    void this.loadNationCount();
  }

  protected override onClose(): void {
    this.options = { ...singlePlayerDefaults };
  }

  private readonly handleUserMe = ({ detail }: DocumentEventMap["userMeResponse"]): void => {
    this.userMeResponse = detail;
    this.mapWins = readMapWins(detail);
  };

  private change(changes: Partial<SoloOptions>): void {
    this.options = { ...this.options, ...changes };
  }

  private async loadNationCount(): Promise<void> {
    const map = this.options.selectedMap;
    try {
      const { nations } = await cachedMapLoader.getMapData(map).manifest();
      if (this.options.selectedMap !== map) return;
      const count = nations.length;
      this.change({
        defaultNationCount: count,
        nations: this.options.compactMap ? compactNationCount(count) : count,
      });
    } catch (error) {
      console.error("Failed to load nation count", error);
    }
  }

  private chooseMap(selectedMap: GameMapType, useRandomMap: boolean): void {
    this.change({ selectedMap, useRandomMap });
    void this.loadNationCount();
    // The match loads whatever is missing by then.
    prefetchMap(selectedMap).catch(() => {});
  }

  private readonly handleToggle = ({
    detail,
  }: GameConfigSettingsEvent<"option-toggle-changed">): void => {
    const field = toggleFields.find((name) => toggleLabelKeys[name] === detail.labelKey);
    if (!field) return;
    this.change({ [field]: detail.checked });
    if (field !== "compactMap") return;
    const { bots, nations, defaultNationCount, compactMap } = this.options;
    this.change({
      bots: botsForCompactMap(bots, compactMap),
      nations: nationsForCompactMap(nations, defaultNationCount, compactMap),
    });
  };

  private changeCount(field: "bots" | "nations", value: number): void {
    if (value >= 0 && value <= MOST_COMPUTER_PLAYERS) this.change({ [field]: value });
  }

  private async startGame(): Promise<void> {
    if (this.starting || !this.hasValidTimer() || !this.hasValidName()) return;
    const clientID = generateID();
    const gameID = generateID();
    const gameStartInfo: GameStartInfo = {
      gameID,
      players: [{ clientID, username: currentGuestUsername() }],
      config: soloGameConfig(this.options),
      lobbyCreatedAt: Date.now(),
    };
    this.starting = true;
    try {
      if (!isAppMode()) await crazyGames.requestMidgameAd();
      // Whoever left during the advertisement wants no match any more.
      if (!this.isModalOpen) return;
      const detail: JoinLobbyDetail = { gameID, gameStartInfo, source: "singleplayer" };
      this.dispatchEvent(new CustomEvent("join-lobby", { detail, bubbles: true }));
      this.close({ restorePlayPage: false });
    } finally {
      this.starting = false;
    }
  }

  private hasValidTimer(): boolean {
    if (!this.options.maxTimer || (this.options.maxTimerValue ?? 0) > 0) return true;
    console.error("Max timer is enabled but no valid value is set");
    alert(
      translate("single_modal.max_timer_invalid") ||
        "Please enter a valid max timer value (1-120 minutes)",
    );
    const field = this.querySelector<HTMLInputElement>(`#${maxTimerInputId}`);
    field?.focus();
    field?.select();
    return false;
  }

  private hasValidName(): boolean {
    const input = findGuestUsernameInput();
    if (!input) {
      console.error("Guest username input element not found");
      showMessage(
        translate("username.enter_username") || "Please set a username on the play page",
        "red",
        4000,
      );
      return false;
    }
    if (!input.isValid()) showMessage(input.validationError, "red", 3000);
    return input.isValid();
  }

  private openAccountPage(): void {
    this.close({ restorePlayPage: false });
    showPage("page-account");
  }

  private get settings(): GameConfigSettingsData {
    const { options } = this;
    return {
      map: {
        selected: options.selectedMap,
        useRandom: options.useRandomMap,
        showMedals: this.showAchievements,
        includeSoloOnlyMaps: true,
        mapWins: this.mapWins,
      },
      difficulty: { selected: options.selectedDifficulty, disabled: options.nations === 0 },
      gameMode: { selected: options.gameMode },
      teamCount: { selected: options.teamCount },
      options: {
        titleKey: "single_modal.options_title",
        bots: {
          value: options.bots,
          labelKey: "single_modal.bots",
          disabledKey: "single_modal.bots_disabled",
        },
        nations: {
          value: options.nations,
          defaultValue: options.defaultNationCount,
          labelKey: "single_modal.nations",
          disabledKey: "single_modal.nations_disabled",
        },
        toggles: toggleFields.map((field) => ({
          labelKey: toggleLabelKeys[field],
          checked: options[field],
        })),
        inputCards: numberCards.map((card) => this.renderNumberCard(card)),
      },
      unitTypes: {
        titleKey: "single_modal.enables_title",
        disabledUnits: options.disabledUnits,
      },
    };
  }

  private renderNumberCard({ field, labelKey, inputId, min, max, step, proposed }: NumberCard) {
    const valueField = `${field}Value` as const;
    const isWhole = field === "maxTimer";
    const readWhole = ({ target }: Event) =>
      this.change({ [valueField]: readIntegerInput(target as HTMLInputElement, min, max) });
    const readDecimal = ({ target }: Event) => {
      const input = target as HTMLInputElement;
      const value = readDecimalInput(input, min, max);
      if (value === undefined) input.value = "";
      this.change({ [valueField]: value });
    };
    return html`
      <toggle-input-card
        .labelKey=${labelKey}
        .checked=${this.options[field]}
        .inputId=${inputId}
        .inputMin=${min}
        .inputMax=${max}
        .inputStep=${step}
        .inputValue=${this.options[valueField]}
        .inputAriaLabel=${translate(labelKey)}
        .inputPlaceholder=${translate(`${labelKey}_placeholder`)}
        .defaultInputValue=${proposed}
        .minValidOnEnable=${min}
        .onToggle=${(enabled: boolean, value: unknown) =>
          this.change({ [field]: enabled, [valueField]: parseOptionalNumber(value) })}
        .onInput=${isWhole ? readWhole : undefined}
        .onChange=${isWhole ? undefined : readDecimal}
        .onKeyDown=${(event: KeyboardEvent) =>
          suppressKeys(event, isWhole ? ["-", "+", "e"] : ["+", "-", "e", "E"])}
      ></toggle-input-card>
    `;
  }

  override render() {
    const title = translate("main.solo") || "Solo";
    const page = html`
      <div class=${this.modalContainerClass}>
        ${renderModalHeader({
          title,
          onBack: () => this.close(),
          ariaLabel: translate("common.back"),
          leftClassName: "basis-auto",
          rightContent: this.renderMedalControl(),
        })}
        <div class="app-page-scroll min-h-0 flex-1 overflow-y-auto p-4 lg:p-6">
          <div class="mx-auto max-w-5xl">${this.renderSettings()} ${this.renderAllMedals()}</div>
        </div>
        ${this.renderFooter()}
      </div>
    `;
    if (this.inline) return page;
    return html`
      <o-modal id="singlePlayerModal" .title=${translate("main.solo")} hideHeader hideCloseButton>
        ${page}
      </o-modal>
    `;
  }

  private renderSettings() {
    return html`
      <game-config-settings
        .settings=${this.settings}
        @map-selected=${({ detail }: GameConfigSettingsEvent<"map-selected">) =>
          this.chooseMap(detail.map, false)}
        @random-map-selected=${() => this.chooseMap(pickRandomMap({ includeSoloOnly: true }), true)}
        @difficulty-selected=${({ detail }: GameConfigSettingsEvent<"difficulty-selected">) =>
          this.change({ selectedDifficulty: detail.difficulty })}
        @game-mode-selected=${({ detail }: GameConfigSettingsEvent<"game-mode-selected">) =>
          this.change({ gameMode: detail.mode })}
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
          this.changeCount("bots", detail.value)}
        @nations-changed=${({ detail }: GameConfigSettingsEvent<"nations-changed">) =>
          this.changeCount("nations", detail.value)}
      ></game-config-settings>
    `;
  }

  private renderMedalControl() {
    if (hasLinkedAccount(this.userMeResponse)) {
      return html`
        <button
          type="button"
          role="switch"
          class="flex min-h-11 items-center gap-2 text-sm font-bold text-white"
          aria-checked=${this.showAchievements}
          @click=${() => {
            this.showAchievements = !this.showAchievements;
          }}
        >
          <img
            class="size-6 ${this.showAchievements ? "" : "opacity-40"}"
            src="/images/MedalIconWhite.svg"
            alt=""
          />
          ${translate("single_modal.toggle_achievements")}
        </button>
      `;
    }
    if (crazyGames.isOnCrazyGames()) return undefined;
    return html`
      <button
        type="button"
        class="setting-small-button"
        @click=${() => this.openAccountPage()}
      >
        ${translate("single_modal.sign_in_for_achievements")}
      </button>
    `;
  }

  private renderAllMedals() {
    const isShown =
      hasParityCapability("achievements") &&
      hasLinkedAccount(this.userMeResponse) &&
      this.showAchievements;
    if (!isShown) return nothing;
    return html`
      <button
        type="button"
        class="setting-small-button mt-6 w-full"
        @click=${() => {
          this.openAccountPage();
          dispatchDocumentEvent("account-achievements-filter", { filter: "solo" });
        }}
      >
        ${translate("achievements.view_all")}
      </button>
    `;
  }

  private renderFooter() {
    const losesMedals = hasLinkedAccount(this.userMeResponse) && hasOptionsChanged(this.options);
    return html`
      <footer class="app-sticky-action-footer border-t border-white/10 bg-page/60">
        <div class="mx-auto flex max-w-5xl flex-col gap-2 px-4 pt-4 lg:px-6">
          ${
            losesMedals
              ? html`<p class="text-center text-sm text-gold">
                ${translate("single_modal.options_changed_no_achievements")}
              </p>`
              : nothing
          }
          <o-button
            block
            .translationKey=${"single_modal.start"}
            .disable=${this.starting}
            @click=${() => this.startGame()}
          ></o-button>
        </div>
      </footer>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "single-player-modal": SinglePlayerModal;
  }
}
