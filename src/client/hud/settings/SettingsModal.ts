/*
 * Shows the settings dialog of a match and pauses the match while it is open, if the opening event
 * asks for that. The event sets the visible flag, lit renders the dialog element, and the updated
 * hook then opens it as a modal. The close button, Escape, a click outside and the browser's close
 * event all end in closeModal, which resumes only what this dialog has paused. Switches and
 * volumes are read from the user settings at each render, so a flipped switch needs an explicit
 * update to appear.
 */
import { html, nothing, type TemplateResult } from "lit";
import { customElement, query, state } from "lit/decorators.js";
import type { EventBus } from "../../foundation/EventBus";
import { crazyGames } from "../../foundation/platform/crazyGames";
import { type Switch, switches } from "../../foundation/settings/switches";
import type { TextKeyPart } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import { AlternateViewEvent, RedrawGraphicsEvent } from "../../session/events/inputEvents";
import { PauseGameIntentEvent } from "../../session/events/intentEvents";
import { ShowSettingsModalEvent } from "../../session/events/screenEvents";
import { leaveForHome } from "../../session/joining/leaveLobby";
import type { MatchContext } from "../../session/MatchContext";
import { soundManager } from "../audio/SoundManager";
import { hudIcon } from "../panel/hudIcon";
import { MatchElement } from "../panel/MatchElement";
import "../../kit/controls/SettingSlider";
import "../../kit/controls/SettingToggle";

/** Which switches this dialog shows, in the order of the dialog. */
const isShown: Readonly<Record<keyof typeof switches, boolean>> = {
  emojis: true,
  darkMode: true,
  fxLayer: true,
  alertFrame: true,
  structureSprites: true,
  cursorCostLabel: true,
  anonymousNames: true,
  leftClickOpensMenu: true,
  performanceOverlay: true,
  lobbyIdVisibility: false,
  territoryPatterns: false,
  reduceAnimatedEffectsDuringLag: false,
};
/**
 * Object.keys keeps the order in which the names are written above, which makes it the order on
 * screen. The Record type demands an entry for each switch, so a new one must be marked as shown
 * or hidden before the code compiles.
 */
const shownSwitches: readonly Switch[] = (Object.keys(isShown) as (keyof typeof switches)[])
  .filter((name) => isShown[name])
  .map((name) => switches[name]);

/** The settings that players can change during a match. */
@customElement("settings-modal")
export class SettingsModal extends MatchElement {
  /**
   * While this is false the dialog element is not rendered at all, so each opening starts with a
   * new element.
   */
  @state() private isVisible = false;
  /**
   * Not a user setting: it holds what this dialog last announced, and starts at false again for
   * the next match.
   */
  @state() private alternateView = false;
  @query("dialog") private readonly dialog!: HTMLDialogElement | null;
  /** Whether this dialog has paused the match, and must resume it. */
  private hasPausedMatch = false;
  /**
   * Set at each pointerdown, and read by the click that follows it.
   */
  private pressBeganInside = false;

  /**
   * Applies the stored volumes without waiting for the dialog to be opened.
   */
  override init(): void {
    if (!this.match) return;
    const { userSettings } = this.match;
    soundManager.setBackgroundMusicVolume(userSettings.backgroundMusicVolume());
    soundManager.setSoundEffectsVolume(userSettings.soundEffectsVolume());
  }

  /**
   * Sets the flags directly instead of calling closeModal, so that no resume event is sent. If
   * hasPausedMatch stayed true, closing the dialog in the next match would resume a match that it
   * never paused.
   */
  protected override resetForMatch(): void {
    this.isVisible = false;
    this.hasPausedMatch = false;
    this.alternateView = false;
  }

  /** Otherwise the dialog would cover the page after the match. */
  destroy(): void {
    this.resetForMatch();
  }

  protected override listen(eventBus: EventBus, signal: AbortSignal): void {
    eventBus.on(ShowSettingsModalEvent, this.show, signal);
  }

  /**
   * An arrow function, so that it keeps its this when the event bus calls it.
   */
  private readonly show = (event: ShowSettingsModalEvent): void => {
    const { isVisible, shouldPause, isPaused } = event;
    if (!isVisible) {
      this.closeModal();
      return;
    }
    this.isVisible = true;
    // A match that was already paused is left alone, so closing the dialog doesn't end a pause
    // made elsewhere. The last condition keeps a repeated opening event from pausing twice.
    if (shouldPause && !isPaused && !this.hasPausedMatch) this.pauseGame(true);
  };

  /**
   * May run twice for one closing, for example on a second hide event. The second run finds
   * hasPausedMatch false and emits nothing.
   */
  private readonly closeModal = (): void => {
    this.isVisible = false;
    if (this.hasPausedMatch) this.pauseGame(false);
  };

  private pauseGame(pause: boolean): void {
    this.hasPausedMatch = pause;
    // The result is dropped on purpose, so the pause event doesn't wait for the platform.
    void (pause ? crazyGames.gameplayStop() : crazyGames.gameplayStart());
    this.match?.eventBus.emit(new PauseGameIntentEvent(pause));
  }

  /** The browser doesn't close the dialog on Escape, because the keys of the map prevent that. */
  private readonly handleKey = ({ key }: KeyboardEvent): void => {
    if (key === "Escape") this.closeModal();
  };

  /**
   * The listener sits on the dialog, so a press on the backdrop has the dialog itself as its
   * target, while a press on the content has a child.
   */
  private readonly handlePress = (event: Event): void => {
    this.pressBeganInside = event.target !== event.currentTarget;
  };

  /** A click outside closes the dialog, unless it ends a drag of a slider that began inside. */
  private readonly handleClick = (event: Event): void => {
    // When a press begins on a slider and is released on the backdrop, the click goes to their
    // common ancestor, the dialog. The target alone would make that look like a click outside.
    if (event.target === event.currentTarget && !this.pressBeganInside) this.closeModal();
  };

  /**
   * Runs after each render, including those caused by a changed setting, so the open check limits
   * showModal to a newly rendered dialog. While hidden, the query finds null.
   */
  override updated(): void {
    if (this.dialog && !this.dialog.open) this.dialog.showModal();
  }

  override render(): TemplateResult | typeof nothing {
    if (!this.isVisible || !this.match) return nothing;
    const title = translate("user_setting.tab_basic");
    return html`
      <dialog
        class="max-h-[80vh] w-[min(30rem,calc(100vw-1rem))] overflow-hidden rounded-2xl border
          border-white/15 bg-page text-ink shadow-panel backdrop:bg-black/50"
        aria-label=${title}
        @close=${this.closeModal}
        @keydown=${this.handleKey}
        @pointerdown=${this.handlePress}
        @click=${this.handleClick}
      >
        <div tabindex="-1" class="rtl-lang flex max-h-[80vh] flex-col outline-none">
          <header class="frontier flex items-center gap-2 p-2 ps-4">
            ${hudIcon("SettingIconWhite", "size-5")}
            <h2 class="flex-1 text-lg font-bold text-white">${title}</h2>
            <button
              type="button"
              class="hud-button text-2xl"
              aria-label=${translate("common.close")}
              @click=${this.closeModal}
            >
              ×
            </button>
          </header>
          <div class="match-settings overflow-y-auto overscroll-contain p-2">
            ${this.renderRows(this.match)}
          </div>
        </div>
      </dialog>
    `;
  }

  /**
   * Each volume callback writes twice: to the settings, from which the slider is drawn, and to the
   * sound manager. For a switch without a label of its own, the key is its text plus "_label".
   */
  private renderRows(match: MatchContext): TemplateResult {
    const { userSettings, eventBus } = match;
    return html`
      ${renderVolume("background_music_volume", userSettings.backgroundMusicVolume(), (volume) => {
        userSettings.setBackgroundMusicVolume(volume);
        soundManager.setBackgroundMusicVolume(volume);
      })}
      ${renderVolume("sound_effects_volume", userSettings.soundEffectsVolume(), (volume) => {
        userSettings.setSoundEffectsVolume(volume);
        soundManager.setSoundEffectsVolume(volume);
      })}
      ${renderSwitch("toggle_terrain", "toggle_view_desc", this.alternateView, () => {
        this.alternateView = !this.alternateView;
        eventBus.emit(new AlternateViewEvent(this.alternateView));
      })}
      ${shownSwitches.map((setting) => {
        const { text, labelInMatch = `${text}_label` } = setting;
        return renderSwitch(labelInMatch, `${text}_desc`, userSettings.isOn(setting), () =>
          this.flip(match, setting),
        );
      })}
      <hr class="my-2 border-white/10" />
      <button type="button" class="setting-row text-start" @click=${leaveForHome}>
        <span class="setting-texts">
          <span class="setting-label">${translate("user_setting.exit_game_label")}</span>
          <span class="setting-description block">${translate("user_setting.exit_game_info")}</span>
        </span>
        ${hudIcon("ExitIconWhite", "size-5")}
      </button>
    `;
  }

  /**
   * The toggle happens outside lit's reactive state, hence the update at the end. Dark mode also
   * needs an event to have the graphics redrawn.
   */
  private flip({ userSettings, eventBus }: MatchContext, setting: Switch): void {
    userSettings.toggle(setting);
    if (setting === switches.darkMode) eventBus.emit(new RedrawGraphicsEvent());
    this.requestUpdate();
  }
}

/**
 * The slider works in percent and the settings in fractions: 0.35 is shown as 35, and a change to
 * 40 is passed on as 0.4.
 */
function renderVolume(
  name: TextKeyPart<"user_setting.">,
  volume: number,
  change: (volume: number) => void,
) {
  return html`
    <setting-slider
      .label=${translate(`user_setting.${name}`)}
      .value=${Math.round(volume * 100)}
      @change=${({ detail }: CustomEvent<{ value: number }>) => change(detail.value / 100)}
    ></setting-slider>
  `;
}

/**
 * The state text and the checked mark come from the same value, so they agree. The callback
 * reverses the setting and takes no value from the change event.
 */
function renderSwitch(
  label: TextKeyPart<"user_setting.">,
  description: TextKeyPart<"user_setting.">,
  isOn: boolean,
  flip: () => void,
) {
  return html`
    <setting-toggle
      .label=${translate(`user_setting.${label}`)}
      .description=${translate(`user_setting.${description}`)}
      .stateText=${translate(isOn ? "user_setting.on" : "user_setting.off")}
      .checked=${isOn}
      @change=${flip}
    ></setting-toggle>
  `;
}

/**
 * Gives lookups by this tag name the class as their type.
 */
declare global {
  interface HTMLElementTagNameMap {
    "settings-modal": SettingsModal;
  }
}
