/*
 * Shows who is in a lobby, either as one list or, in team mode, beside a preview of the teams.
 * `willUpdate` computes the teams before rendering, and only if one of their inputs has changed.
 * The render methods then split them into assigned and empty teams and draw a card for each. Names
 * pass through `renderName` and `displayUsername`, which apply the anonymity setting, while
 * `renderPlayer` adds the host badge or the kick button.
 */
import { html, LitElement, nothing, type PropertyValues } from "lit";
import { customElement, property } from "lit/decorators.js";
import { repeat } from "lit/directives/repeat.js";
import type { ClientInfo } from "../../../protocol/connection/lobby";
import {
  GameMode,
  PlayerType,
  type Team,
  type TeamCountConfig,
  TeamName,
} from "../../../protocol/vocabulary";
import { anonymousHumanName } from "../../../simulation/match/playerNames";
import { UserSettings } from "../../foundation/settings/UserSettings";
import { teamColorName } from "../../foundation/text/matchLabels";
import { localNumber } from "../../foundation/text/numberTexts";
import type { TextKey } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import { PastelTheme } from "../../session/colors/PastelTheme";
import { previewTeams, type TeamPreview } from "./teamPreview";

/** More teams than this have numbers instead of colours. */
const maxTeamColors = 7;

/** Shows the players of a lobby, and the teams in which they would play. */
@customElement("lobby-player-view")
export class LobbyPlayerView extends LitElement {
  @property({ attribute: false }) gameMode: GameMode = GameMode.FFA;
  @property({ attribute: false }) clients: readonly ClientInfo[] = [];
  @property({ attribute: false }) lobbyCreatorClientID = "";
  /**
   * The viewer's own id, or empty if it is not known yet. It decides which name is highlighted and
   * never made anonymous.
   */
  @property({ attribute: false }) currentClientID = "";
  @property({ attribute: false }) teamCount: TeamCountConfig = 2;
  /** If set, each player except the host has a button to kick them. */
  @property({ attribute: false }) onKickPlayer?: (clientID: string) => void;
  @property({ attribute: false }) nationCount = 0;

  /**
   * Derived in `willUpdate` and therefore not reactive. Empty outside team mode.
   */
  private teams: readonly TeamPreview[] = [];
  private readonly theme = new PastelTheme();
  private readonly userSettings = new UserSettings();

  /**
   * Renders without a shadow root, so that the page's styles reach the player tags and buttons.
   */
  override createRenderRoot(): this {
    return this;
  }

  override willUpdate(changed: PropertyValues<this>): void {
    const inputs = ["gameMode", "clients", "teamCount", "nationCount"] as const;
    // Other changes, such as a new host, do not affect the teams, so the last preview is kept.
    if (!inputs.some((input) => changed.has(input))) return;
    this.teams =
      this.gameMode === GameMode.Team
        ? previewTeams(this.clients, this.nationCount, this.teamCount)
        : [];
  }

  override render() {
    return html`
      <section>
        <h3 class="mb-3 font-bold text-white">
          ${translate("host_modal.player_count", { count: this.clients.length })}
          <span class="opacity-40">•</span>
          ${translate("host_modal.nation_count", { count: this.nationCount })}
        </h3>
        ${this.gameMode === GameMode.Team ? this.renderTeamMode() : this.renderFreeForAll()}
      </section>
    `;
  }

  /**
   * Keys let Lit keep each player's element when others join or leave.
   */
  private renderFreeForAll() {
    return html`
      <div class="players-list -mx-1 justify-start">
        ${repeat(
          this.clients,
          keyOf,
          (client) => html`<span class="player-tag">${this.renderPlayer(client)}</span>`,
        )}
      </div>
    `;
  }

  private renderTeamMode() {
    // The team of the nations has no clients, yet it is not empty. With two players in one team,
    // none in a second and a team of nations, the first and the last are shown as assigned and the
    // second as empty.
    const isShownFirst = ({ team, clients }: TeamPreview) =>
      clients.length > 0 || team === TeamName.Nations;
    const assigned = this.teams.filter(isShownFirst);
    const empty = this.teams.filter((team) => !isShownFirst(team));
    return html`
      <div class="grid gap-6 md:grid-cols-[12rem_1fr]">
        <div>
          <h4 class="option-heading">${translate("host_modal.players")}</h4>
          <ul class="flex flex-col gap-1 text-sm">
            ${repeat(
              this.clients,
              keyOf,
              (client) => html`<li class="flex">${this.renderName(client)}</li>`,
            )}
          </ul>
        </div>
        <div class="flex flex-col gap-6">
          ${this.renderTeams("host_modal.assigned_teams", assigned)}
          ${empty.length > 0 ? this.renderTeams("host_modal.empty_teams", empty) : nothing}
        </div>
      </div>
    `;
  }

  /**
   * The cards are keyed by team, so each team may appear only once in a list.
   */
  private renderTeams(titleKey: TextKey, teams: readonly TeamPreview[]) {
    return html`
      <div>
        <h4 class="option-heading">${translate(titleKey)}</h4>
        <div class="grid grid-cols-[repeat(auto-fill,minmax(11rem,1fr))] gap-3">
          ${repeat(
            teams,
            ({ team }) => team,
            (team) => this.renderTeamCard(team),
          )}
        </div>
      </div>
    `;
  }

  private renderTeamCard({ team, clients, size }: TeamPreview) {
    const isNations = team === TeamName.Nations;
    // Nations are not clients, so their team counts as full. A nations team of size 6 shows 6/6,
    // while a team of size 3 with two players shows 2/3.
    const fill = isNations ? size : clients.length;
    return html`
      <div class="overflow-hidden rounded-xl border border-white/10 bg-white/5">
        <div class="flex items-center gap-2 bg-white/5 px-3 py-2 text-sm font-bold text-white">
          ${
            this.teams.length <= maxTeamColors
              ? html`<span
                class="size-3 shrink-0 rounded-full"
                style="background: ${this.teamHeaderColor(team)}"
              ></span>`
              : nothing
          }
          <span class="min-w-0 flex-1 truncate">${teamColorName(team)}</span>
          <span class="opacity-60" dir="ltr">${localNumber(fill)}/${localNumber(size)}</span>
        </div>
        <ul class="flex flex-col gap-1 px-3 py-2 text-sm">
          ${
            clients.length === 0 && !isNations
              ? html`<li class="opacity-60">${translate("host_modal.empty_team")}</li>`
              : repeat(
                  clients,
                  keyOf,
                  (client) => html`<li class="flex items-center">${this.renderPlayer(client)}</li>`,
                )
          }
        </ul>
      </div>
    `;
  }

  /**
   * If the theme throws for a team, a neutral grey keeps the rest of the page rendering.
   */
  private teamHeaderColor(team: Team): string {
    try {
      return this.theme.teamColor(team).toHex();
    } catch {
      return "#3b3f46";
    }
  }

  /** Highlights the viewer's own name, which guests did not choose and may not know. */
  private renderName(client: ClientInfo) {
    const color = this.isViewer(client) ? "text-accent-bright" : "";
    return html`<bdi class="min-w-0 truncate ${color}">${this.displayUsername(client)}</bdi>`;
  }

  /**
   * The host gets a badge and no kick button. Other players get the button only if `onKickPlayer`
   * is set, so a view without that callback shows plain names.
   */
  private renderPlayer(client: ClientInfo) {
    const { clientID } = client;
    const name = this.renderName(client);
    if (clientID === this.lobbyCreatorClientID) {
      return html`${name}<span class="host-badge ms-1">(${translate("host_modal.host_badge")})</span>`;
    }
    if (!this.onKickPlayer) return name;
    return html`
      ${name}
      <button
        type="button"
        class="remove-player-btn"
        aria-label=${translate("host_modal.remove_player", {
          username: this.displayUsername(client),
        })}
        @click=${() => this.kick(client)}
      >
        ×
      </button>
    `;
  }

  /** Asks first, because a kicked player can never join this lobby again. */
  private kick(client: ClientInfo): void {
    // Uses the displayed name, so that the question does not reveal a name that the list hides.
    const name = this.displayUsername(client);
    if (confirm(translate("player_panel.kick_confirm", { name }))) {
      this.onKickPlayer?.(client.clientID);
    }
  }

  private isViewer({ clientID }: ClientInfo): boolean {
    // An unknown viewer matches nobody. Without the first check, a client with an empty id would
    // count as the viewer.
    return this.currentClientID !== "" && clientID === this.currentClientID;
  }

  private displayUsername(client: ClientInfo): string {
    const { username } = client;
    // The viewer's own name stays real even if the setting hides names. For other players the
    // setting is read at each call, so a change shows at the next rendering.
    if (this.isViewer(client) || !this.userSettings.anonymousNames()) return username;
    // Falls back to the real name if there is no anonymous one.
    return anonymousHumanName(username, PlayerType.Human) ?? username;
  }
}

function keyOf({ clientID, username }: ClientInfo): string {
  // Clients with an empty id are told apart by their username instead, as the keys in a list must
  // be distinct.
  return clientID || username;
}

declare global {
  interface HTMLElementTagNameMap {
    "lobby-player-view": LobbyPlayerView;
  }
}
