/*
 * Shows a row of speed buttons while it is switched on. Visibility comes from outside, through an
 * event that the right sidebar sends. A press takes the opposite way: `choose` marks the button
 * and sends the new speed over the match's event bus. The panel keeps its own copy of the chosen
 * speed for the marking and doesn't read it back from the match.
 */
import { html, nothing, type TemplateResult } from "lit";
import { customElement, state } from "lit/decorators.js";
import type { EventBus } from "../../foundation/EventBus";
import { translate } from "../../foundation/text/translate";
import { ReplaySpeedChangeEvent, ShowReplayPanelEvent } from "../../session/events/screenEvents";
import { ReplaySpeedMultiplier } from "../../session/local/ReplaySpeedMultiplier";
import { MatchElement } from "../panel/MatchElement";

/** The buttons for the speed of a replay or a single-player match. */
@customElement("replay-panel")
export class ReplayPanel extends MatchElement {
  @state() private visible = false;
  /**
   * The speed that is marked in the panel. It starts as normal and changes through `choose` and
   * the reset.
   */
  @state() private multiplier = ReplaySpeedMultiplier.normal;

  /**
   * Each match begins with a closed panel and normal speed marked. The reset sends no event, so it
   * changes the marking and not the speed of a running match.
   */
  protected override resetForMatch(): void {
    this.visible = false;
    this.multiplier = ReplaySpeedMultiplier.normal;
  }

  protected override listen(eventBus: EventBus, signal: AbortSignal): void {
    eventBus.on(ShowReplayPanelEvent, this.show, signal);
  }

  /**
   * Takes only `visible` from the event. An arrow function keeps `this` bound to the panel when
   * the event bus calls it.
   */
  private readonly show = ({ visible }: ShowReplayPanelEvent): void => {
    this.visible = visible;
  };

  private choose(multiplier: ReplaySpeedMultiplier): void {
    this.multiplier = multiplier;
    this.match?.eventBus.emit(new ReplaySpeedChangeEvent(multiplier));
  }

  override render(): TemplateResult | typeof nothing {
    if (!this.visible || !this.match) return nothing;
    const isReplay = this.match.game.config().isReplay();
    // Built at each render, because the last label is a translation and has to follow the current
    // language. The order of the entries is the order of the buttons.
    const speeds: [ReplaySpeedMultiplier, label: string][] = [
      [ReplaySpeedMultiplier.slow, "×0.5"],
      [ReplaySpeedMultiplier.normal, "×1"],
      [ReplaySpeedMultiplier.fast, "×2"],
      [ReplaySpeedMultiplier.fastest, translate("replay_panel.fastest_game_speed")],
    ];
    return html`
      <div class="hud-panel p-1 text-sm" dir="ltr" @contextmenu=${(event: Event) => event.preventDefault()}>
        <div class="px-2 pt-1 text-center text-xs text-white/75" dir="auto">
          ${translate(isReplay ? "replay_panel.replay_speed" : "replay_panel.game_speed")}
        </div>
        <div class="flex gap-0.5">
          ${speeds.map(
            ([multiplier, label]) => html`
              <button
                type="button"
                class="hud-button px-2 ${multiplier === this.multiplier ? "chosen" : ""}"
                aria-pressed=${multiplier === this.multiplier}
                @click=${() => this.choose(multiplier)}
              >
                ${label}
              </button>
            `,
          )}
        </div>
      </div>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "replay-panel": ReplayPanel;
  }
}
