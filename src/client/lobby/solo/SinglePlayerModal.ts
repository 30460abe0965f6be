/*
 * Builds the setup page for a solo match on top of `MatchSetupModal`, which supplies the options
 * and the settings controls. Starting a match checks timer and name, turns the options into a
 * complete start message with ids made on the client, and sends it up the page in a "join-lobby"
 * event. Separately, the account's answer feeds the medals on the maps, the sign-in button and the
 * warning about changed options. That answer can arrive by a direct query or by a document event,
 * and both end in `setUser`.
 */
import { html, nothing } from "lit";
import { customElement, state } from "lit/decorators.js";
import { generateID } from "../../../protocol/generateID";
import type { GameStartInfo } from "../../../protocol/match/gameStart";
import type { UserMeResponse } from "../../../protocol/services/account";
import { currentGuestUsername, findGuestUsernameInput } from "../../account/name/guestName";
import { getUserMeIfKnown, hasLinkedAccount } from "../../api/services/userMe";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { hasParityCapability, isAppMode } from "../../foundation/page/runtimeConfig";
import { showMessage } from "../../foundation/page/showMessage";
import { crazyGames } from "../../foundation/platform/crazyGames";
import { showPage } from "../../foundation/showPage";
import { translate } from "../../foundation/text/translate";
import { onDocument } from "../../kit/pageListeners";
import type { JoinLobbyDetail } from "../../session/JoinLobbyDetail";
import type { MapWins } from "../options/GameConfigSettingsData";
import { MatchSetupModal, type Toggle } from "../options/MatchSetupModal";
import { defaultOptions } from "../options/matchOptions";
import { goldCards, type NumberCard } from "../options/numberCards";
import { readMapWins } from "./readMapWins";
import { hasOptionsChanged, soloGameConfig } from "./soloOptions";
import "../../kit/widgets/OButton";
import "../../account/profile/achievementsFilter";

/**
 * Shared by the card, which gives the input this id, and `hasValidTimer`, which looks the input up
 * to focus it.
 */
const maxTimerInputId = "end-timer-value";

/**
 * The timer counts in minutes. A number input would accept signs and exponents, as in "1e2", so
 * those keys are refused.
 */
const numberCards: readonly NumberCard[] = [
  {
    field: "maxTimer",
    labelKey: "single_modal.max_timer",
    placeholderKey: "single_modal.max_timer_placeholder",
    inputId: maxTimerInputId,
    min: 1,
    max: 120,
    defaultValue: 30,
    refusedKeys: ["-", "+", "e"],
    isWhole: true,
  },
  ...goldCards,
];

const toggles: readonly Toggle[] = [
  { labelKey: "single_modal.instant_build", field: "instantBuild" },
  { labelKey: "single_modal.water_nukes", field: "waterNukes" },
  { labelKey: "single_modal.random_spawn", field: "randomSpawn" },
  { labelKey: "single_modal.infinite_gold", field: "infiniteGold" },
  { labelKey: "single_modal.infinite_troops", field: "infiniteTroops" },
  { labelKey: "single_modal.compact_map", field: "compactMap" },
];

/** The page on which a player sets up a match against the computer alone. */
@customElement("single-player-modal")
export class SinglePlayerModal extends MatchSetupModal {
  protected override readonly textSection = "single_modal";
  protected override readonly numberCards = numberCards;
  protected override readonly toggles = toggles;

  /**
   * Closing the page resets the options but not this switch.
   */
  @state() private showAchievements = false;
  /**
   * Derived from `userMeResponse`. `setUser` writes both together, so that the medals belong to
   * the account shown.
   */
  @state() private mapWins: MapWins = new Map();
  /**
   * False until an answer arrives, and an answer can itself be false. `hasLinkedAccount` is asked
   * in either case.
   */
  @state() private userMeResponse: UserMeResponse | false = false;
  /**
   * True from a valid click until the match is sent or given up. It blocks a second start and
   * disables the button.
   */
  @state() private starting = false;

  override connectedCallback(): void {
    super.connectedCallback();
    void this.loadNationCount();
  }

  protected override onOpen(): void {
    void this.loadNationCount();
    void this.loadUser();
  }

  /** The event "userMeResponse" may have been sent before this page was loaded. */
  private async loadUser(): Promise<void> {
    const userMe = await getUserMeIfKnown();
    // Null means that nothing is known yet, so the current state stays. False is a real answer and
    // is passed on.
    if (userMe !== null) this.setUser(userMe);
  }

  protected override onClose(): void {
    // A copy, so that later edits to the options do not reach the shared defaults. The next visit
    // starts from the defaults again.
    this.options = { ...defaultOptions };
  }

  /**
   * Catches answers that come after the page is loaded, such as a change of account, while
   * `loadUser` catches those that came before.
   */
  @onDocument("userMeResponse")
  handleUserMe({ detail }: DocumentEventMap["userMeResponse"]): void {
    this.setUser(detail);
  }

  private setUser(userMe: UserMeResponse | false): void {
    this.userMeResponse = userMe;
    this.mapWins = readMapWins(userMe);
  }

  private async startGame(): Promise<void> {
    // The order matters to the player: a repeated click ends before any message appears, and a bad
    // timer is reported before a bad name, so only one complaint is shown at a time.
    if (this.starting || !this.hasValidTimer() || !this.hasValidName()) return;
    this.starting = true;
    try {
      // The options are read only after this wait, so the config includes whatever changed in them
      // meanwhile.
      await this.nationCount;
      const clientID = generateID();
      const gameID = generateID();
      // Put together before the ad, so options changed while it runs do not affect this match.
      const gameStartInfo: GameStartInfo = {
        gameID,
        players: [{ clientID, username: currentGuestUsername() }],
        config: soloGameConfig(this.options),
        lobbyCreatedAt: Date.now(),
      };
      // The start waits for the ad request to finish. The phone app skips it.
      if (!isAppMode()) await crazyGames.requestMidgameAd();
      // The player may have closed the page meanwhile, and then wants no match.
      if (!this.isModalOpen) return;
      const detail: JoinLobbyDetail = { gameID, gameStartInfo, source: "singleplayer" };
      // Bubbles, so that a listener further up the page receives it. It is sent before closing,
      // since `onClose` resets the options.
      this.dispatchEvent(new CustomEvent("join-lobby", { detail, bubbles: true }));
      // The match takes over the screen, so the play page is not brought back.
      this.close({ restorePlayPage: false });
    } finally {
      // Also runs after the early return and after an error. Otherwise the start button would stay
      // disabled.
      this.starting = false;
    }
  }

  private hasValidTimer(): boolean {
    // A missing value counts as 0: a timer switched on with an empty field is refused, one with 30
    // passes, and the value is ignored while the timer is off.
    if (!this.options.maxTimer || (this.options.maxTimerValue ?? 0) > 0) return true;
    console.error("Max timer is enabled but no valid value is set");
    alert(
      translate("single_modal.max_timer_invalid") ||
        "Please enter a valid max timer value (1-120 minutes)",
    );
    // Selecting the old value lets the player type over it at once.
    const field = this.querySelector<HTMLInputElement>(`#${maxTimerInputId}`);
    field?.focus();
    field?.select();
    return false;
  }

  /**
   * Without the input there is no name to check, so the start is refused with a message. An
   * invalid name shows the input's own explanation.
   */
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

  /**
   * Closes this page first, without returning to the play page, because the account page is shown
   * right after.
   */
  private openAccountPage(): void {
    this.close({ restorePlayPage: false });
    showPage("page-account");
  }

  /**
   * A getter, so that each read gets the current switch and wins.
   */
  protected override get mapChoice() {
    return {
      showMedals: this.showAchievements,
      includeSoloOnlyMaps: true,
      mapWins: this.mapWins,
    };
  }

  override render() {
    return this.renderPage(
      {
        title: translate("main.solo") || "Solo",
        leftClassName: "basis-auto",
        rightContent: this.renderMedalControl(),
      },
      html`
        <div class="app-page-scroll min-h-0 flex-1 overflow-y-auto p-4 lg:p-6">
          <div class="mx-auto max-w-5xl">${this.renderSettings()} ${this.renderAllMedals()}</div>
        </div>
        ${this.renderFooter()}
      `,
      { id: "singlePlayerModal" },
    );
  }

  /**
   * Three outcomes: a linked account gets the switch for the medals, a player on CrazyGames gets
   * nothing, and everyone else gets a button to the account page for signing in.
   */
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
    // The linked account is checked again because `showAchievements` can still be on after the
    // account is gone.
    const isShown =
      hasParityCapability("achievements") &&
      hasLinkedAccount(this.userMeResponse) &&
      this.showAchievements;
    if (!isShown) return nothing;
    // The account page is opened before the filter event is sent, which asks it for the solo
    // achievements.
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
    // Only players with a linked account see the warning, as the others have no medals to lose. It
    // does not prevent the start.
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
