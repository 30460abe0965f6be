/*
 * Shows the rankings as a page with tabs, the list of players and, unless the feature is switched
 * off, a button that leads to ranked play. The chosen tab is state of this page: a click on a tab
 * arrives as an event, changes the state, and reaches both the tabs and the list as a property.
 * Opening the page starts the first load of the list and then has it measure itself.
 */
import { html } from "lit";
import { customElement, query, state } from "lit/decorators.js";
import { isSelfHostFeatureOff } from "../../foundation/page/runtimeConfig";
import { showPage } from "../../foundation/showPage";
import { translate } from "../../foundation/text/translate";
import { BaseModal } from "../../kit/modal/BaseModal";
import type { LeaderboardSource } from "./LeaderboardPages";
import type { LeaderboardPlayerList } from "./LeaderboardPlayerList";
import "./LeaderboardPlayerList";
import "./LeaderboardTabs";

/** The page with the rankings of players. */
@customElement("leaderboard-modal")
export class LeaderboardModal extends BaseModal {
  @state() private activeTab: LeaderboardSource = "public";
  @query("leaderboard-player-list") private readonly playerList!: LeaderboardPlayerList | null;

  protected override onOpen(): void {
    void this.loadActiveTabData();
  }

  private async loadActiveTabData(): Promise<void> {
    // The list has to be rendered before the query can find it.
    await this.updateComplete;
    await this.playerList?.ensureLoaded();
    // `ensureLoaded` does nothing if the ranking is already there. On reopening, this call is what
    // checks again whether more rows are needed and whether the player's own row is in view.
    this.playerList?.handleTabActivated();
  }

  /** The list itself loads the other ranking when `leaderboardSource` changes. */
  private readonly handleTabChange = ({ detail }: CustomEvent<LeaderboardSource>): void => {
    this.activeTab = detail;
  };

  override render() {
    return this.renderPage(
      {
        title: translate("leaderboard_modal.title"),
        ariaLabel: translate("common.close"),
        rightContent: isSelfHostFeatureOff("rankedMatchmaking")
          ? undefined
          : this.renderRankedButton(),
      },
      html`
        <leaderboard-tabs
          .activeTab=${this.activeTab}
          @tab-change=${this.handleTabChange}
        ></leaderboard-tabs>
        <leaderboard-player-list
          class="relative flex min-h-0 flex-1 flex-col"
          .leaderboardSource=${this.activeTab}
        ></leaderboard-player-list>
      `,
      { id: "leaderboard-modal" },
    );
  }

  private renderRankedButton() {
    return html`
      <button
        type="button"
        class="no-crazygames contest-button main"
        @click=${() => showPage("page-ranked")}
      >
        ${translate("mode_selector.ranked_title")}
      </button>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "leaderboard-modal": LeaderboardModal;
  }
}
