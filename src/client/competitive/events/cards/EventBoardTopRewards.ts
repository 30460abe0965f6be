/*
 * Draws a row of reward cards: three fixed places for ranks 1 to 3 and, if the config grants
 * badges, a fourth card for them. Coin amounts go from the config's list into a map by rank, and
 * each place then looks up its own amount. The config may be null or undefined; the three places
 * then show dashes.
 */
import { html, nothing } from "lit";
import { customElement, property } from "lit/decorators.js";
import type { EventRewardConfig } from "../../../../protocol/services/events";
import { localNumber } from "../../../foundation/text/numberTexts";
import { captionTextClass } from "../../../foundation/text/textStyles";
import { translate } from "../../../foundation/text/translate";
import { profileIconPaths, renderProfileIcon } from "../../../kit/profileIcon";
import { EventCard } from "./EventCard";
import { renderShieldBadgeIcon } from "./icons";
import { medalPaletteByRank, renderMedal } from "./medal";
import "./EventBoardSectionTitle";

/**
 * Decides which ranks get a card, and in which order. A reward for rank 4 would enter the map but
 * never be drawn.
 */
const podium = [1, 2, 3];

/** The rewards for the best players of the event. */
@customElement("event-board-top-rewards")
export class EventBoardTopRewards extends EventCard {
  @property({ attribute: false }) rewardConfig?: EventRewardConfig | null;

  /**
   * Without a config, the Map constructor gets undefined and gives an empty map, so no separate
   * branch is needed.
   */
  override render() {
    // If there are two rewards for a rank, the later one counts.
    const coinsByRank = new Map(this.rewardConfig?.top.map(({ rank, coins }) => [rank, coins]));
    // Zero hides the badge card and also selects three columns, so no empty column is left. With
    // 10, there are four columns and the card's text gets the number 10.
    const badgeCount = this.rewardConfig?.badgeTopN ?? 0;
    return html`
      <section class="event-card">
        <event-board-section-title
          .label=${translate("events_board.top_rewards")}
        ></event-board-section-title>
        <div class="grid gap-2 ${badgeCount > 0 ? "grid-cols-4" : "grid-cols-3"}">
          ${podium.map((rank) => this.coinCard(rank, coinsByRank.get(rank)))}
          ${badgeCount > 0 ? this.badgeCard(badgeCount) : nothing}
        </div>
      </section>
    `;
  }

  /**
   * Tests for undefined and not for a falsy value: a configured reward of 0 coins still shows its
   * medal and a 0, and only a rank without a reward shows the dash.
   */
  private coinCard(rank: number, coins?: number) {
    if (coins === undefined) return html`<div class="event-reward text-white/30">—</div>`;
    return html`
      <div class="event-reward ${medalPaletteByRank[rank]}">
        ${renderMedal(rank, localNumber(rank), 48)}
        <span class="flex items-center gap-1 text-sm font-bold text-white tabular-nums">
          ${renderProfileIcon(profileIconPaths.tierCoin, "size-4", 16)} ${localNumber(coins)}
        </span>
      </div>
    `;
  }

  private badgeCard(count: number) {
    return html`
      <div class="event-reward badge">
        <span class=${captionTextClass()}>
          ${translate("events_board.reward_top_badge", { n: localNumber(count) })}
        </span>
        <span class="text-amber-400">${renderShieldBadgeIcon(40)}</span>
        <span class=${captionTextClass()}>${translate("events_board.event_badge_label")}</span>
      </div>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "event-board-top-rewards": EventBoardTopRewards;
  }
}
