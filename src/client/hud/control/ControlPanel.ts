/*
 * Keeps the attack ratio of the current match and draws it beside the player's troops and gold.
 * When a match starts, `init` picks the ratio from the tab's storage or the user's settings and
 * writes it to the shared UI state. Later changes come from step events or the slider, and both go
 * through one setter that updates the UI state and the stored choice together. Separately, `tick`
 * samples the troop rate and decides whether the panel is shown, and `render` draws from these
 * fields and the live game.
 */
import { html, nothing, type TemplateResult } from "lit";
import { customElement } from "lit/decorators.js";
import { live } from "lit/directives/live.js";
import { formatNumber, formatTroops } from "../../../simulation/basics/formatNumber";
import { clamp } from "../../../simulation/basics/numbers";
import type { EventBus } from "../../foundation/EventBus";
import { tabStore } from "../../foundation/storage";
import { translate } from "../../foundation/text/translate";
import { AttackRatioEvent } from "../../session/events/inputEvents";
import { hudIcon, preloadHudIcons } from "../panel/hudIcon";
import { MatchElement } from "../panel/MatchElement";
import { renderTroopBar } from "../panel/troopBar";

const DEFAULT_RATIO = 0.2;
const MIN_RATIO = 0.01;
/** Stores the id of the match and its attack ratio, which is kept after a reload of the page. */
const CHOICE_KEY = "quellmark.attackRatio";

/** Shows the player's troops and gold, and sets the share of troops that an attack sends. */
@customElement("control-panel")
export class ControlPanel extends MatchElement {
  private isShown = false;
  /**
   * The rate at the last tick that showed the panel. It is kept to compare it with the next one.
   */
  private troopRate = 0;
  private isTroopRateIncreasing = true;

  override firstUpdated(): void {
    preloadHudIcons(["GoldCoinIcon", "SoldierIcon", "SwordIcon"]);
  }

  override init(): void {
    if (!this.match) return;
    const { game, userSettings, uiState } = this.match;
    // The stored text has the form "id ratio". With nothing stored, both parts are undefined, the
    // id doesn't match, and the user's setting applies.
    const [gameID, choice] = tabStore.get(CHOICE_KEY)?.split(" ") ?? [];
    const ratio =
      gameID === game.gameID()
        ? Number(choice)
        : userSettings.getFloat("settings.attackRatio", DEFAULT_RATIO);
    // A damaged entry becomes NaN, which can't be clamped to a range, so it is replaced before it
    // reaches the shared state.
    uiState.attackRatio = Number.isFinite(ratio) ? clamp(ratio, MIN_RATIO, 1) : DEFAULT_RATIO;
    this.requestUpdate();
  }

  protected override resetForMatch(): void {
    this.isShown = false;
    // From 0, the first rate of the new match counts as increasing unless it is negative.
    this.troopRate = 0;
    this.requestUpdate();
  }

  protected override listen(eventBus: EventBus, signal: AbortSignal): void {
    eventBus.on(AttackRatioEvent, this.stepRatio, signal);
  }

  /**
   * Steps are in percentage points: from 0.2, a step of 10 leads to 0.3. The arrow function keeps
   * `this` when the event bus calls it.
   */
  private readonly stepRatio = ({ attackRatio: step }: AttackRatioEvent): void => {
    const ratio = clamp(this.attackRatio + step / 100, MIN_RATIO, 1);
    // From the minimum of 1%, a step of 10 leads to 10% and not to 11%.
    const isOffByOne = this.attackRatio === MIN_RATIO && ratio === 0.11;
    this.setAttackRatio(isOffByOne ? 0.1 : ratio);
  };

  getTickIntervalMs(): number {
    return 100;
  }

  tick(): void {
    if (!this.match) return;
    const { game } = this.match;
    const me = game.myPlayer();
    // Without a player, `me?.isAlive()` is undefined, so the comparison with true keeps the field
    // a boolean.
    this.isShown = !game.inSpawnPhase() && me?.isAlive() === true;
    if (me && this.isShown) {
      const rate = game.config().troopIncreaseRate(me);
      // An unchanged rate counts as increasing, so the colour doesn't flicker while the rate is
      // constant.
      this.isTroopRateIncreasing = rate >= this.troopRate;
      this.troopRate = rate;
    }
    this.requestUpdate();
  }

  /** Stored in the shared state, where attacks read it. Only this panel writes it. */
  private get attackRatio(): number {
    return this.match?.uiState.attackRatio ?? DEFAULT_RATIO;
  }

  /**
   * Stores the ratio under the id of this match, so that another match in the same tab starts from
   * the user's setting. `init` doesn't call this, so a starting value is stored only once the
   * player changes it.
   */
  private setAttackRatio(ratio: number): void {
    if (!this.match) return;
    this.match.uiState.attackRatio = ratio;
    tabStore.set(CHOICE_KEY, `${this.match.game.gameID()} ${ratio}`);
    this.requestUpdate();
  }

  private readonly handleRatioSliderInput = ({ target }: Event): void => {
    // The slider runs from 1 to 100, so the result stays within 0.01 and 1 without a clamp.
    this.setAttackRatio((target as HTMLInputElement).valueAsNumber / 100);
  };

  /** Removes the focus from the slider. Otherwise the arrow keys would move it and the map. */
  private readonly blurSlider = ({ currentTarget }: Event): void => {
    (currentTarget as HTMLInputElement).blur();
  };

  /** Wide windows show two rows with more details. */
  override render(): TemplateResult | typeof nothing {
    const me = this.match?.game.myPlayer();
    if (!this.match || !me || !this.isShown) return nothing;
    const troops = me.troops();
    const max = this.match.game.config().maxTroops(me);
    // Troops in attacks that are under way are summed separately and passed to the bar beside the
    // troops at home.
    const attacking = me.outgoingAttacks().reduce((sum, attack) => sum + attack.troops, 0);
    const bar = html`
      <span class="hud-figure self-end pb-1 leading-none xl:self-auto xl:pb-0">
        ${formatTroops(troops)}<span class="hidden font-medium text-white/75 xl:inline">
          / ${formatTroops(max)}</span
        >
      </span>
      <span class="absolute inset-x-0 top-1 flex justify-center leading-none xl:hidden">
        ${this.renderTroopRate()}
      </span>
      <span class="hud-figure self-end pb-1 leading-none text-white/75 xl:hidden">
        ${formatTroops(max)}
      </span>
    `;
    return html`
      <div
        dir="ltr"
        class="flex gap-2 p-1.5 text-xs xl:flex-col xl:p-2 xl:text-sm"
        @contextmenu=${(event: Event) => event.preventDefault()}
      >
        <div
          data-tutorial-target="hud-troops-gold"
          class="flex w-3/5 items-center gap-2 xl:w-full"
        >
          <span class="hidden w-24 xl:block">${this.renderTroopRate()}</span>
          <div class="order-1 h-9 flex-1 xl:order-none xl:h-7">
            ${renderTroopBar({ troops, attacking, max }, bar)}
          </div>
          <span
            class="hud-figure flex w-1/3 items-center justify-center gap-1 text-gold xl:w-24 xl:justify-end"
          >
            ${hudIcon("GoldCoinIcon")} ${formatNumber(me.gold())}
          </span>
        </div>
        ${this.renderAttackRatio(troops)}
      </div>
    `;
  }

  private renderTroopRate(): TemplateResult {
    // Only the colour shows the direction, as the text has a plus sign in both cases.
    const color = this.isTroopRateIncreasing ? "text-green-200" : "text-orange-200";
    return html`
      <span class="hud-figure inline-flex items-center gap-1 ${color}">
        ${hudIcon("SoldierIcon", "size-3.5 xl:size-4.5")} +${formatTroops(this.troopRate * 10)}/s
      </span>
    `;
  }

  private renderAttackRatio(troops: number): TemplateResult {
    // Rounding hides floating-point errors: 0.29 * 100 is slightly less than 29. The slider, its
    // fill and its label all use this whole number, while the troop count uses the exact ratio.
    const percent = Math.round(this.attackRatio * 100);
    // `live` compares with the slider's actual value. Dragging changes that value without Lit,
    // which could otherwise skip an update that it believes is already in place.
    return html`
      <div class="flex min-w-0 flex-1 items-center gap-2">
        <span
          class="hud-figure flex w-9 flex-col items-center xl:w-36 xl:flex-row xl:gap-1.5"
        >
          ${hudIcon("SwordIcon")} ${percent}%
          <span class="hidden font-medium text-white/75 xl:inline">
            (${formatTroops(troops * this.attackRatio)})
          </span>
        </span>
        <div class="setting-slider min-w-0 flex-1">
          <input
            type="range"
            class="h-9 rounded-[3px/18px] py-[15px]"
            data-tutorial-target="hud-attack-ratio"
            aria-label=${translate("user_setting.attack_ratio_label")}
            aria-valuetext="${percent}%"
            style="--fill: ${percent}%"
            min="1"
            max="100"
            .value=${live(String(percent))}
            @input=${this.handleRatioSliderInput}
            @pointerup=${this.blurSlider}
          />
        </div>
      </div>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "control-panel": ControlPanel;
  }
}
