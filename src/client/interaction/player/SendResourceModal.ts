/*
 * Lets the player choose an amount of troops or gold and emits it as a donation intent on the
 * match's event bus. The presets and the slider both write `selectedPercent`, the share asked for,
 * and `sendAmount`, the amount after the limits. The limits aren't stored but worked out again for
 * each choice, render and submit, so an amount chosen earlier is cut once more when the giver has
 * less or the receiver has less room. When `total` or `mode` changes, the chosen percentage is
 * applied to the new limits before the next render.
 */
import { html, nothing, type PropertyValues, type TemplateResult } from "lit";
import { customElement, property, state } from "lit/decorators.js";
import { live } from "lit/directives/live.js";
import { formatNumber, formatTroops } from "../../../simulation/basics/formatNumber";
import { translate } from "../../foundation/text/translate";
import {
  SendDonateGoldIntentEvent,
  SendDonateTroopIntentEvent,
} from "../../session/events/intentEvents";
import { CardDialog } from "./CardDialog";
import {
  type DonationLimits,
  donationLimits,
  limitAmount,
  percentOf,
  type Resource,
  shareOf,
} from "./donation";

/**
 * Shares of what the giver has, not of what the receiver can take. With 1000 available and room
 * for 300, the presets 50, 75 and 100 all lead to 300.
 */
const PRESETS = [10, 25, 50, 75, 100];
/** If the player would keep less than this share of the troops, the kept number is yellow. */
const MIN_KEPT_SHARE = 0.3;

/** The dialog in which the player chooses how many troops or how much gold to send. */
@customElement("send-resource-modal")
export class SendResourceModal extends CardDialog {
  /**
   * Also part of the text keys (`send_${mode}_modal…`) and a CSS class of the slider, so a new
   * resource needs its own texts.
   */
  @property() mode: Resource = "troops";
  /** The player's own troops or gold. When they change, the chosen percentage stays the same. */
  @property({ attribute: false }) total: number | bigint = 0;
  /**
   * The share asked for, which may be higher than the share that `sendAmount` reaches after the
   * limits.
   */
  @state() private selectedPercent = 100;
  @state() private sendAmount = 0;

  /**
   * Starts from the attack ratio, so 0.2 becomes 20%. This runs before the first `willUpdate`,
   * which turns the percentage into an amount.
   */
  override connectedCallback(): void {
    super.connectedCallback();
    this.selectedPercent = Math.round(this.match.uiState.attackRatio * 100);
  }

  /**
   * `total` serves only as a signal here, because the amount comes from `limits`. A slider
   * position survives as a rounded percentage: 254 of 1000 is kept as 25%, so the amount becomes
   * 300 once 1200 are available. State set in this hook goes into the current render and doesn't
   * request another one.
   */
  protected override willUpdate(changed: PropertyValues<this>): void {
    if (changed.has("total") || changed.has("mode")) this.choose(this.selectedPercent);
  }

  protected override firstUpdated(): void {
    if (this.areBothAlive) super.firstUpdated();
    else this.closeModal();
  }

  /**
   * A dead giver has 0 available and a dead receiver has a capacity of 0, so the amount falls to 0
   * in both cases.
   */
  private get limits(): DonationLimits {
    return donationLimits(this.mode, this.myPlayer, this.target, this.match.game.config());
  }

  private get areBothAlive(): boolean {
    return this.myPlayer?.isAlive() === true && this.target.isAlive();
  }

  private choose(percent: number): void {
    this.selectedPercent = percent;
    this.sendAmount = shareOf(percent, this.limits);
  }

  /**
   * The slider runs up to all that is available, even beyond the receiver's capacity. Dragged to
   * 600 of 1000 with room for 300, it stores 60% but an amount of 300.
   */
  private readonly handleSliderInput = ({ target }: Event): void => {
    const amount = (target as HTMLInputElement).valueAsNumber;
    this.selectedPercent = percentOf(amount, this.limits);
    this.sendAmount = limitAmount(amount, this.limits);
  };

  /**
   * Limits the amount again, since troops and capacity may have changed after the choice. If
   * nothing can be sent, the dialog stays open and no event goes out. `BigInt` throws on
   * fractions, so gold amounts must stay whole.
   */
  protected override submit(): void {
    const amount = limitAmount(this.sendAmount, this.limits);
    if (!this.areBothAlive || amount <= 0) return;
    this.match.eventBus.emit(
      this.mode === "troops"
        ? new SendDonateTroopIntentEvent(this.target, amount)
        : new SendDonateGoldIntentEvent(this.target, BigInt(amount)),
    );
    // This event doesn't bubble, so a listener has to sit on this element itself.
    this.dispatchEvent(new CustomEvent("confirm"));
    this.closeModal();
  }

  private format(amount: number): string {
    return this.mode === "troops" ? formatTroops(amount) : formatNumber(amount);
  }

  /**
   * Reads the limits once, so that all parts of one render agree. If 300 were chosen and the
   * receiver now has room for 200, the note, the summary and the send button go by 200, while the
   * slider still shows 300.
   */
  override render(): TemplateResult {
    const { limits, mode } = this;
    const amount = limitAmount(this.sendAmount, limits);
    const canSend = this.areBothAlive && amount > 0;
    return this.renderDialog(
      translate(`send_${mode}_modal.title_with_name`, { name: this.target.name() }),
      html`
        <p class="text-sm" dir="auto" title=${translate(`send_${mode}_modal.available_tooltip`)}>
          ${translate("common.available")}
          <b class="hud-figure text-white" translate="no">${this.format(limits.available)}</b>
        </p>
        ${this.target.isAlive() ? nothing : renderDeadNote()}
        <div class="grid grid-cols-5 gap-1.5">${PRESETS.map((percent) => this.renderPreset(percent))}</div>
        ${this.renderSlider(limits)}
        ${
          mode === "troops" && amount !== this.sendAmount
            ? html`<p class="text-sm text-amber-300" dir="auto">
              ${translate("send_troops_modal.capacity_note", { amount: this.format(amount) })}
            </p>`
            : nothing
        }
        ${this.renderSummary(amount, limits.available)}
        <div class="grid grid-cols-2 gap-2">
          <button type="button" class="dialog-button" @click=${this.closeModal}>
            ${translate("common.cancel")}
          </button>
          <button
            type="button"
            class="dialog-button bg-accent"
            ?disabled=${!canSend}
            @click=${this.submit}
          >
            ${translate("common.send")}
          </button>
        </div>
      `,
    );
  }

  private renderPreset(percent: number): TemplateResult {
    const isChosen = percent === this.selectedPercent;
    return html`
      <button
        type="button"
        class="hud-button bg-white/10 text-sm font-bold ${isChosen ? "chosen" : ""}"
        title="${percent}%"
        aria-pressed=${isChosen}
        ?disabled=${!this.areBothAlive}
        @click=${() => this.choose(percent)}
      >
        ${percent === 100 ? translate("common.preset_max") : `${percent}%`}
      </button>
    `;
  }

  /**
   * `live` compares with the input's real value, which dragging changes, so a thumb beyond the
   * capacity can be put back. The cap mark sits at 30% for a capacity of 300 with 1000 available,
   * and at 100% if the capacity exceeds what is available. Gold has no capacity and thus no mark.
   */
  private renderSlider(limits: DonationLimits): TemplateResult {
    const { mode, sendAmount } = this;
    const { available, capacity } = limits;
    const percent = percentOf(sendAmount, limits);
    const amount = this.format(sendAmount);
    return html`
      <div class="setting-slider donation-slider ${mode}" style="--fill: ${percent}%">
        <output translate="no">${percent}% • ${amount}</output>
        <input
          type="range"
          min="0"
          max=${available}
          aria-label=${translate(`send_${mode}_modal.aria_slider`)}
          aria-valuemax=${limitAmount(available, limits)}
          aria-valuetext=${translate(`send_${mode}_modal.slider_tooltip`, { percent, amount })}
          ?disabled=${available <= 0 || !this.areBothAlive}
          .value=${live(String(sendAmount))}
          @input=${this.handleSliderInput}
        />
        ${
          capacity === null
            ? nothing
            : html`
              <span
                class="cap"
                style="--at: ${percentOf(Math.min(capacity, available), limits)}%"
                title=${translate("common.cap_tooltip")}
              >
                ${translate("common.cap_label")}
              </span>
            `
        }
      </div>
    `;
  }

  /**
   * With 1000 troops available the limit is 300: sending 700 keeps 300 and stays green, sending
   * 701 keeps 299 and turns yellow.
   */
  private renderSummary(amount: number, available: number): TemplateResult {
    const kept = available - amount;
    const isTooLow = this.mode === "troops" && kept < Math.floor(available * MIN_KEPT_SHARE);
    return html`
      <p class="text-center text-sm" dir="auto">
        ${translate("common.summary_send")}
        <b class="hud-figure text-white" translate="no">${this.format(amount)}</b>
        · ${translate("common.summary_keep")}
        <b class="hud-figure ${isTooLow ? "text-amber-300" : "text-emerald-300"}" translate="no"
          >${this.format(kept)}</b
        >
      </p>
    `;
  }
}

function renderDeadNote(): TemplateResult {
  return html`
    <p class="rounded-lg bg-amber-500/15 p-2 text-sm text-amber-200" dir="auto">
      <b>${translate("common.target_dead")}</b> ${translate("common.target_dead_note")}
    </p>
  `;
}

declare global {
  interface HTMLElementTagNameMap {
    "send-resource-modal": SendResourceModal;
  }
}
