/*
 * Shows the buttons for the player and team tables, the name of the player's own team while spawns
 * are chosen, and the tables themselves as child elements. A press goes through `toggle` to
 * `open`, which stores the chosen table and tells the rest of the page over the event bus whether
 * one is open. Rendering hands that state down as the `visible` property of each table. A request
 * on the bus to hide the sidebar takes the same path, so the announcement can't be left out.
 */
import { html, nothing, type TemplateResult } from "lit";
import { customElement, state } from "lit/decorators.js";
import { GameMode, type Team } from "../../../protocol/vocabulary";
import type { EventBus } from "../../foundation/EventBus";
import { teamColorName } from "../../foundation/text/matchLabels";
import { translate } from "../../foundation/text/translate";
import {
  SetSidebarVisibilityEvent,
  SidebarVisibilityChangedEvent,
} from "../../session/events/screenEvents";
import type { MatchContext } from "../../session/MatchContext";
import { preloadHudIcons } from "../panel/hudIcon";
import { MatchElement } from "../panel/MatchElement";
import { TopBarOffset } from "../state/TopBarOffset";
import { renderSideButton } from "./sideButton";
import "./LeaderBoard";
import "./TeamStats";

type BoardName = "players" | "teams";

/** The buttons that open the tables of players and teams, one table at a time. */
@customElement("game-left-sidebar")
export class GameLeftSidebar extends MatchElement {
  /**
   * A single field for both tables means that opening one closes the other. Null means that
   * neither is open.
   */
  @state() private openBoard: BoardName | null = null;
  /** The player's team during the spawn phase. Null afterwards, and without a team. */
  @state() private myTeam: Team | null = null;
  private readonly bars = new TopBarOffset((pixels) => {
    this.style.marginTop = `${pixels}px`;
  });

  override firstUpdated(): void {
    preloadHudIcons([
      "LeaderboardIconRegularWhite",
      "LeaderboardIconSolidWhite",
      "TeamIconRegularWhite",
      "TeamIconSolidWhite",
    ]);
  }

  /**
   * Sends the current state once without a press, so that listeners don't have to wait for the
   * first change.
   */
  override init(): void {
    this.announceBoards();
  }

  protected override resetForMatch(): void {
    this.openBoard = null;
    this.myTeam = null;
  }

  protected override listen(eventBus: EventBus, signal: AbortSignal): void {
    this.bars.listen(eventBus, signal);
    eventBus.on(SetSidebarVisibilityEvent, this.setVisibility, signal);
  }

  /**
   * Reacts to hiding alone: `visible: true` doesn't reopen a table. With nothing open, it skips
   * `open` and so sends no needless announcement.
   */
  private readonly setVisibility = ({ visible }: SetSidebarVisibilityEvent): void => {
    if (!visible && this.openBoard) this.open(null);
  };

  tick(): void {
    if (!this.match) return;
    const { game } = this.match;
    // Both a missing player and a player without a team end up as null, which `render` takes as
    // "show no team". Assigning an unchanged value doesn't cause a new render.
    this.myTeam = game.inSpawnPhase() ? (game.myPlayer()?.team() ?? null) : null;
  }

  private toggle(board: BoardName): void {
    this.open(this.openBoard === board ? null : board);
  }

  /**
   * Changes of `openBoard` during a match go through here, because the state must be set before
   * `announceBoards` reads it.
   */
  private open(board: BoardName | null): void {
    this.openBoard = board;
    this.announceBoards();
  }

  private announceBoards(): void {
    this.match?.eventBus.emit(new SidebarVisibilityChangedEvent(this.openBoard !== null));
  }

  /** Both boards are always rendered, because each match looks for them on the page. */
  override render(): TemplateResult {
    // False while there is no match, so the team button is left out and the team table stays
    // hidden.
    const isTeamGame = this.match?.game.config().gameConfig().gameMode === GameMode.Team;
    return html`
      <div class="hud-panel flex w-fit items-center p-0.5" dir="ltr">
        ${this.renderToggle("players", "Leaderboard", "player")}
        ${isTeamGame ? this.renderToggle("teams", "Team", "team") : nothing}
      </div>
      ${this.match && this.myTeam !== null ? renderTeam(this.match, this.myTeam) : nothing}
      <leader-board .visible=${this.openBoard === "players"}></leader-board>
      <team-stats .visible=${isTeamGame && this.openBoard === "teams"}></team-stats>
    `;
  }

  /**
   * `icon` and `name` are parts of longer names. "Leaderboard" becomes "LeaderboardIconSolidWhite"
   * when pressed and "LeaderboardIconRegularWhite" otherwise. Both must be in the list that
   * `firstUpdated` preloads.
   */
  private renderToggle(board: BoardName, icon: string, name: "player" | "team"): TemplateResult {
    const isPressed = this.openBoard === board;
    // Used if the translation comes back empty, so that a button with nothing but an icon still
    // has a label.
    const fallback = name === "player" ? "Player Leaderboard Icon" : "Team Leaderboard Icon";
    return renderSideButton({
      icon: `${icon}Icon${isPressed ? "Solid" : "Regular"}White`,
      label: translate(`help_modal.icon_alt_${name}_leaderboard`) || fallback,
      isPressed,
      onClick: () => this.toggle(board),
    });
  }
}

function renderTeam({ game }: MatchContext, team: Team): TemplateResult {
  const color = game.config().theme().teamColor(team).toRgbString();
  return html`
    <div class="own-team hud-panel rtl-lang w-fit px-3 py-1.5 text-sm">
      ${translate("help_modal.ui_your_team")}
      <b style="color: ${color}">${teamColorName(team)} &#x29BF;</b>
    </div>
  `;
}

declare global {
  interface HTMLElementTagNameMap {
    "game-left-sidebar": GameLeftSidebar;
  }
}
