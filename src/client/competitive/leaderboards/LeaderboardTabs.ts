/*
 * Draws one button for each entry of a constant list and marks the one whose source equals
 * `activeTab`. A press doesn't move the mark by itself: it only travels up as an event with the
 * chosen source as its detail, and the mark follows once the parent writes `activeTab`.
 */
import { html, LitElement } from "lit";
import { customElement, property } from "lit/decorators.js";
import { translate } from "../../foundation/text/translate";
import type { LeaderboardSource } from "./LeaderboardPages";

const tabs = [
  { source: "ranked", id: "player-leaderboard-tab", labelKey: "leaderboard_modal.ranked_tab" },
  {
    source: "public",
    id: "public-lobby-leaderboard-tab",
    labelKey: "leaderboard_modal.public_tab",
  },
] as const satisfies readonly { source: LeaderboardSource; id: string; labelKey: string }[];

/** The tabs for both rankings. A click sends "tab-change", and the parent sets `activeTab`. */
@customElement("leaderboard-tabs")
export class LeaderboardTabs extends LitElement {
  @property() activeTab: LeaderboardSource = "public";

  /**
   * Rendering into the element itself instead of a shadow root lets the style sheets of the page
   * reach the buttons.
   */
  override createRenderRoot(): this {
    return this;
  }

  private choose(detail: LeaderboardSource): void {
    // Sent even for the tab that is already active, so a listener has to cope with a repeated
    // value.
    this.dispatchEvent(new CustomEvent("tab-change", { detail, bubbles: true, composed: true }));
  }

  override render() {
    return html`
      <div class="ranking-tabs" role="tablist">
        ${tabs.map(
          ({ source, id, labelKey }) => html`
            <button
              type="button"
              role="tab"
              id=${id}
              aria-selected=${source === this.activeTab}
              @click=${() => this.choose(source)}
            >
              ${translate(labelKey)}
            </button>
          `,
        )}
      </div>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "leaderboard-tabs": LeaderboardTabs;
  }
}
