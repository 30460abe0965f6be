/*
 * Draws one line of the ranking: rank, icon, name and a measure that depends on the rank type. The
 * parent computes rank, score and best score and passes them in, so the row does no ranking
 * itself. Bombs and trade show several amounts taken from the player's summary, while the other
 * types show the given score as gold or as a bar.
 */
import { html, LitElement, nothing } from "lit";
import { customElement, property } from "lit/decorators.js";
import { guard } from "lit/directives/guard.js";
import { join } from "lit/directives/join.js";
import { map } from "lit/directives/map.js";
import { formatNumber } from "../../../simulation/basics/formatNumber";
import { textDirection } from "../../foundation/text/textDirection";
import { createFlag } from "../../render/names/NameLabel";
import type { PlayerSummary } from "./GameRankingSummary";
import { isBombRankType, isEconomyRankType, isTradeRankType, type RankType } from "./rankTypes";

/** The row of one player in the ranking, with the score for the rank type. */
@customElement("player-row")
export class PlayerRow extends LitElement {
  @property({ attribute: false }) player?: PlayerSummary;
  @property() rankType: RankType = "Lifetime";
  /** The score at which the bar is full. */
  @property({ type: Number }) bestScore = 1;
  @property({ type: Number }) rank = 1;
  @property({ type: Number }) score = 0;
  /** Whether this is the row of the viewer. */
  @property({ type: Boolean }) currentPlayer = false;

  override createRenderRoot(): this {
    return this;
  }

  override render() {
    if (!this.player) return nothing;
    const { username, tag = "", winner } = this.player;
    // A winner's frame takes precedence, so viewers who won do not get the "own" frame.
    const frame = winner ? "winner" : this.currentPlayer ? "own" : "";
    return html`
      <div class="result-row ${frame}">
        <span class="w-6 shrink-0 text-end tabular-nums">${this.rank}</span>
        ${this.renderIcon(this.player)}
        <span class="flex min-w-0 flex-1">
          <span class="flex min-w-0 gap-1.5" dir=${textDirection(tag, username)}>
            ${tag ? html`<b class="result-clan">${tag}</b>` : nothing}
            <span class="truncate font-bold text-white">${username}</span>
          </span>
        </span>
        ${this.renderMeasure(this.player)}
      </div>
    `;
  }

  /**
   * A death hides the flag, and the profile picture stands in for a missing flag. The crown is
   * independent of these: a player who died but whose team won has both skull and crown. `guard`
   * calls `createFlag` again only when the flag changes, not at each redraw.
   */
  private renderIcon({ killedAt, flag, winner }: PlayerSummary) {
    return html`
      <span class="result-icon">
        ${
          killedAt
            ? "💀"
            : flag
              ? guard([flag], () => createFlag(flag))
              : html`<img class="profile" src="/images/ProfileIcon.svg" alt="" />`
        }
        ${winner ? html`<img class="crown" src="/images/CrownIcon.svg" alt="" />` : nothing}
      </span>
    `;
  }

  private renderMeasure({ atoms, hydros, mirv, gold }: PlayerSummary) {
    const { rankType, score } = this;
    if (isBombRankType(rankType)) {
      return this.renderAmounts([
        ["Atoms", atoms],
        ["Hydros", hydros],
        ["MIRV", mirv],
      ]);
    }
    // Must come before the economy test, whose group includes the trade types and would show a
    // single total for them.
    if (isTradeRankType(rankType)) {
      // Takes positions 2, 4 and 5 of the list, with 0 for those a short list lacks. Gold of 1,
      // 10, 100, 1000, 10000, 100000 gives 110000 for trains and 100 for ships.
      const [, , ships = 0n, , ownTrains = 0n, othersTrains = 0n] = gold;
      return html`
        ${this.renderAmounts([
          ["TrainTrade", ownTrains + othersTrains],
          ["NavalTrade", ships],
        ])}
        ${coin}
      `;
    }
    if (isEconomyRankType(rankType)) return html`<b>${formatNumber(score)}</b>${coin}`;
    // Left for "Lifetime" and the two conquest types. A score of 2 with a best of 8 fills 25%. The
    // divisor is at least 1, so a match in which everyone has 0 gives empty bars and not an
    // invalid width.
    const share = Math.min(100, Math.max(0, (score / Math.max(this.bestScore, 1)) * 100));
    return html`
      <span class="result-bar"><span style="width: ${share}%"></span></span>
      <b class="w-8 text-end tabular-nums">${Math.round(score)}</b>
    `;
  }

  /** Shows several amounts, and highlights the one for the current rank type. */
  private renderAmounts(amounts: readonly [RankType, number | bigint][]) {
    // Amounts may be bigint (gold) or number (bombs). The type in each pair serves only to find
    // the highlighted one.
    const renderAmount = ([type, amount]: (typeof amounts)[number]) =>
      type === this.rankType
        ? html`<b class="text-white">${formatNumber(amount)}</b>`
        : html`<span class="opacity-60">${formatNumber(amount)}</span>`;
    // Fixed from left to right, so that the amounts keep the order of the header's labels in
    // right-to-left languages, too.
    return html`<span dir="ltr">${join(map(amounts, renderAmount), " / ")}</span>`;
  }
}

const coin = html`<img class="size-4" src="/images/GoldCoinIcon.svg" alt="" />`;

declare global {
  interface HTMLElementTagNameMap {
    "player-row": PlayerRow;
  }
}
