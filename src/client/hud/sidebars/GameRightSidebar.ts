/*
 * Shows the match clock and a row of buttons whose choice depends on the kind of match. A regular
 * tick copies the time, the pause state and the lobby creator's role from the game into reactive
 * fields, and a winner event freezes the clock. Button presses flow the other way, as events on
 * the match's bus. The pause button changes at once and is corrected from the game only when the
 * game's own pause state changes.
 */
import { html, nothing, type TemplateResult } from "lit";
import { customElement, state } from "lit/decorators.js";
import { GameType } from "../../../protocol/vocabulary";
import type { EventBus } from "../../foundation/EventBus";
import { isAppMode } from "../../foundation/page/runtimeConfig";
import { crazyGames } from "../../foundation/platform/crazyGames";
import { translate } from "../../foundation/text/translate";
import { PauseGameIntentEvent, SendWinnerEvent } from "../../session/events/intentEvents";
import { ShowReplayPanelEvent, ShowSettingsModalEvent } from "../../session/events/screenEvents";
import { leaveForHome } from "../../session/joining/leaveLobby";
import { preloadHudIcons } from "../panel/hudIcon";
import { MatchElement } from "../panel/MatchElement";
import { TopBarOffset } from "../state/TopBarOffset";
import { matchSeconds, secondsToHms } from "./matchClock";
import { renderSideButton } from "./sideButton";

/**
 * Compared with the time left, in seconds: the clock turns red at 59 and is still in its normal
 * colour at 60.
 */
const ALARMING_SECONDS = 60;

/** The clock of the match, and the buttons for speed, pause, settings and exit. */
@customElement("game-right-sidebar")
export class GameRightSidebar extends MatchElement {
  @state() private timer = 0;
  @state() private isPaused = false;
  @state() private isReplayPanelShown = false;
  @state() private isLobbyCreator = false;
  /**
   * Not reactive, because it has no effect on the markup itself. It only decides whether `tick`
   * may still move the timer.
   */
  private hasWinner = false;
  /** Whether the match was paused at the last tick. */
  private wasPaused = false;
  /** Moves the parent element, so that the replay panel below moves, too. */
  private readonly bars = new TopBarOffset((pixels) => {
    if (this.parentElement) this.parentElement.style.marginTop = `${pixels}px`;
  });

  override firstUpdated(): void {
    preloadHudIcons([
      "FastForwardIconSolidWhite",
      "PauseIconWhite",
      "PlayIconWhite",
      "SettingIconWhite",
      "ExitIconWhite",
    ]);
  }

  /**
   * `hasWinner` has to be cleared here, or the clock of the next match would stand still at zero.
   */
  protected override resetForMatch(): void {
    this.timer = 0;
    this.isPaused = false;
    this.isReplayPanelShown = false;
    this.isLobbyCreator = false;
    this.hasWinner = false;
    this.wasPaused = false;
    // Assigning a value that a field already has doesn't schedule a render. `render` also depends
    // on the match itself, so an update is requested even if no field has changed.
    this.requestUpdate();
  }

  protected override listen(eventBus: EventBus, signal: AbortSignal): void {
    this.bars.listen(eventBus, signal);
    eventBus.on(SendWinnerEvent, this.stopClock, signal);
  }

  private readonly stopClock = (): void => {
    // If the page is catching up with the match, the end can come between two ticks of this clock.
    if (this.match && !this.hasWinner) this.timer = matchSeconds(this.match.game);
    // Set after the check above, so a second winner event leaves the frozen time as it is.
    this.hasWinner = true;
  };

  /**
   * Four times per second that the clock shows, so a change of the displayed second is picked up
   * soon after it happens.
   */
  getTickIntervalMs(): number {
    return 250;
  }

  tick(): void {
    if (!this.match) return;
    const { game } = this.match;
    // Once true, this stays true until the next reset, even if the player is missing at a later
    // tick. Before the player exists, the result is false and the next tick asks again.
    this.isLobbyCreator ||= game.myPlayer()?.isLobbyCreator() ?? false;
    if (!this.hasWinner) this.timer = matchSeconds(game);
    // After a press the button is right already. This is for players who rejoin a paused match.
    if (game.isPaused() === this.wasPaused) return;
    // Reached only when the game's state has changed since the last tick. After a press,
    // `isPaused` is already true while the game may still report false. Since `wasPaused` is false
    // as well, `tick` returns early and doesn't flip the button back. Once the game reports true,
    // both fields are set to true.
    this.wasPaused = game.isPaused();
    this.isPaused = this.wasPaused;
  }

  /** Whether the match runs only on this device, so that the player can change its speed. */
  private get isLocal(): boolean {
    // Without a match, `rules` is undefined and both comparisons below give false.
    const rules = this.match?.game.config();
    return rules?.gameConfig().gameType === GameType.Singleplayer || rules?.isReplay() === true;
  }

  /**
   * The button's state changes first, because the event carries the new value. The replay panel
   * takes its visibility from this event.
   */
  private readonly toggleReplayPanel = (): void => {
    this.isReplayPanelShown = !this.isReplayPanelShown;
    this.match?.eventBus.emit(new ShowReplayPanelEvent(this.isReplayPanelShown, this.isLocal));
  };

  private readonly togglePause = (): void => {
    this.isPaused = !this.isPaused;
    // The result is deliberately not awaited, so the pause intent below goes out without waiting
    // for the platform.
    void (this.isPaused ? crazyGames.gameplayStop() : crazyGames.gameplayStart());
    this.match?.eventBus.emit(new PauseGameIntentEvent(this.isPaused));
  };

  /**
   * Passes on the pause state as the button shows it, which can be ahead of the game's own state
   * just after a press.
   */
  private readonly openSettings = (): void => {
    this.match?.eventBus.emit(new ShowSettingsModalEvent(true, this.isLocal, this.isPaused));
  };

  private readonly onExitButtonClick = async (): Promise<void> => {
    // Undefined without a match or a player. Then, as for a dead player, no confirmation is asked
    // for.
    const isAlive = this.match?.game.myPlayer()?.isAlive();
    if (isAlive && !confirm(translate("help_modal.exit_confirmation"))) return;
    // Outside the app, the ad and the report that play has stopped are awaited in turn, so the
    // page isn't left while they are still running. In the app, leaving follows directly.
    if (!isAppMode()) {
      await crazyGames.requestMidgameAd();
      await crazyGames.gameplayStop();
    }
    leaveForHome();
  };

  /**
   * Nothing is shown without a match, since the labels and the choice of buttons depend on its
   * configuration.
   */
  override render(): TemplateResult | typeof nothing {
    if (!this.match) return nothing;
    const rules = this.match.game.config();
    // The check for a limit is needed because the timer has two meanings. With a limit it counts
    // down, so a small value is urgent. Without one it counts up, and the first minute of each
    // match would turn red.
    const isAlarming =
      rules.gameConfig().maxTimerValue !== undefined && this.timer < ALARMING_SECONDS;
    const speedLabel = translate(
      rules.isReplay() ? "replay_panel.replay_speed" : "replay_panel.game_speed",
    );
    return html`
      <div
        class="hud-panel flex items-center p-0.5"
        dir="ltr"
        @contextmenu=${(event: Event) => event.preventDefault()}
      >
        <span role="timer" class="ltr-number hud-figure px-2 text-sm ${isAlarming ? "text-red-400" : ""}">
          ${secondsToHms(this.timer)}
        </span>
        ${
          this.isLocal
            ? renderSideButton({
                icon: "FastForwardIconSolidWhite",
                label: speedLabel,
                isPressed: this.isReplayPanelShown,
                onClick: this.toggleReplayPanel,
              })
            : nothing
        }
        ${
          this.isLocal || this.isLobbyCreator
            ? renderSideButton({
                icon: this.isPaused ? "PlayIconWhite" : "PauseIconWhite",
                label: translate("help_modal.option_pause"),
                isPressed: this.isPaused,
                onClick: this.togglePause,
              })
            : nothing
        }
        ${renderSideButton({
          icon: "SettingIconWhite",
          label: translate("help_modal.option_settings"),
          onClick: this.openSettings,
        })}
        ${renderSideButton({
          icon: "ExitIconWhite",
          label: translate("help_modal.option_exit"),
          onClick: this.onExitButtonClick,
        })}
      </div>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "game-right-sidebar": GameRightSidebar;
  }
}
