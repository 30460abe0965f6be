/*
 * Shows up to 50 entries of one event's leaderboard as a table and keeps them fresh. A new eventId
 * stops the old polling and starts a visible load; a successful load stores the entries and starts
 * a 45-second timer if the event's status calls for it. The timer then repeats the load silently,
 * so a failed poll leaves the table as it is. The parent can call ensureLoaded to repeat a first
 * load that failed.
 */
import { html, LitElement, nothing, type PropertyValues } from "lit";
import { customElement, property, state } from "lit/decorators.js";
import type {
  EventLeaderboardEntry,
  EventLeaderboardResponse,
  EventStatus,
} from "../../../protocol/services/events";
import { fetchEventLeaderboard } from "../../api/services/events";
import { isSelfHostFeatureOff } from "../../foundation/page/runtimeConfig";
import { localNumber } from "../../foundation/text/numberTexts";
import type { TextKeyPart } from "../../foundation/text/textKeys";
import { captionTextClass } from "../../foundation/text/textStyles";
import { translate } from "../../foundation/text/translate";
import { openPlayerProfile } from "../openPlayerProfile";

const EVENT_LEADERBOARD_POLL_MS = 45_000;
const maxEntries = 50;

/** An event's leaderboard. If it doesn't list the player, the player's entry follows at the end. */
@customElement("event-leaderboard-list")
export class EventLeaderboardList extends LitElement {
  @property() eventId = "";
  @state() private entries: readonly EventLeaderboardEntry[] = [];
  @state() private currentUserEntry: EventLeaderboardEntry | null = null;
  @state() private isLoading = false;
  @state() private error: string | null = null;
  /**
   * Empty until the first reply. It decides about polling and the final notice.
   */
  @state() private eventStatus: EventStatus | "" = "";
  /** Whether the entries of the current event are loaded. */
  private hasLoaded = false;
  private pollTimer?: ReturnType<typeof setInterval>;

  /**
   * Renders into the element itself instead of a shadow root, so the page's style sheets apply to
   * the table.
   */
  override createRenderRoot(): this {
    return this;
  }

  override disconnectedCallback(): void {
    super.disconnectedCallback();
    this.stopPoll();
  }

  /**
   * Runs before rendering. The load sets its loading state before its first wait, so the same
   * render already shows it.
   */
  override willUpdate(changed: PropertyValues<this>): void {
    if (!changed.has("eventId") || !this.eventId) return;
    this.hasLoaded = false;
    this.stopPoll();
    void this.load();
  }

  /**
   * Safe to call repeatedly: it does nothing during a visible load or after a successful one.
   */
  async ensureLoaded(): Promise<void> {
    if (!this.hasLoaded && !this.isLoading) await this.load();
  }

  /** A silent load shows neither a loading message nor an error. */
  async load(silent = false): Promise<void> {
    // The id is remembered because the property can change during the request.
    const { eventId } = this;
    if (!eventId || isSelfHostFeatureOff("events")) return;
    if (!silent) {
      this.isLoading = true;
      this.error = null;
    }
    const reply = await fetchEventLeaderboard(eventId, 0, maxEntries);
    // If the list shows another event by now, that event has its own load.
    if (eventId !== this.eventId) return;
    if (!silent) this.isLoading = false;
    // A missing reply leaves hasLoaded unchanged, so after a failed first load ensureLoaded tries
    // again.
    if (reply) {
      this.applyResponse(reply);
      this.hasLoaded = true;
      this.startPollIfNeeded();
    } else if (!silent) {
      this.error = translate("events_board.error");
    }
  }

  private applyResponse({ entries, currentUserEntry, event }: EventLeaderboardResponse): void {
    this.entries = entries;
    this.currentUserEntry = currentUserEntry ?? null;
    this.eventStatus = event.status;
  }

  /**
   * Locked and rewarded events get the final notice above the table.
   */
  private get isFinal(): boolean {
    return this.eventStatus === "locked" || this.eventStatus === "rewarded";
  }

  /**
   * Locked and rewarded events are polled as well as live ones. With another status no timer
   * starts.
   */
  private shouldPollLeaderboard(): boolean {
    return this.eventStatus === "live" || this.isFinal;
  }

  private startPollIfNeeded(): void {
    // Each successful load comes here, including the silent ones, so a running timer must be kept.
    // The connection check covers a reply that arrives after the element was removed, when nothing
    // would stop a new timer.
    if (this.pollTimer !== undefined || !this.isConnected || !this.shouldPollLeaderboard()) return;
    this.pollTimer = setInterval(() => this.pollIfLive(), EVENT_LEADERBOARD_POLL_MS);
  }

  private pollIfLive(): void {
    // The status is checked again on each tick, since a reply may have changed it after the timer
    // started.
    if (this.shouldPollLeaderboard()) void this.load(true);
  }

  private stopPoll(): void {
    clearInterval(this.pollTimer);
    // Without this reset, startPollIfNeeded would take the cleared timer for a running one and
    // never start another.
    this.pollTimer = undefined;
  }

  override render() {
    if (isSelfHostFeatureOff("events")) {
      return this.renderMessage(translate("self_host_ui.events_unavailable"));
    }
    // Loading hides the table only while there are no entries; otherwise the present rows stay
    // visible.
    if (this.isLoading && this.entries.length === 0) {
      return this.renderMessage(translate("events_board.loading"));
    }
    if (this.error) return this.renderMessage(this.error, "text-red-400");
    if (this.entries.length === 0) {
      return this.renderMessage(translate("events_board.no_data_yet"));
    }
    return this.renderTable();
  }

  private renderMessage(text: string, color = "text-white/60") {
    return html`<p class="p-8 text-center ${color}">${text}</p>`;
  }

  private renderTable() {
    const own = this.currentUserEntry;
    // Compares public ids. For example, a player at rank 73 is missing from 50 entries and gets an
    // extra row at the end, while a player at rank 12 is already listed and gets none.
    const isOwnListed = this.entries.some(({ public_id }) => public_id === own?.public_id);
    const heading = (name: TextKeyPart<"events_board.">) =>
      html`<th class=${captionTextClass()}>${translate(`events_board.${name}`)}</th>`;
    return html`
      ${
        this.isFinal
          ? html`<p class="event-final-notice">${translate("events_board.locked_notice")}</p>`
          : nothing
      }
      <div class="event-standings" tabindex="0">
        <table>
          <thead>
            <tr>${(["rank", "player", "points"] as const).map(heading)}</tr>
          </thead>
          <tbody>
            ${this.entries.map((entry) => this.renderRow(entry, false))}
            ${own && !isOwnListed ? this.renderRow(own, true) : nothing}
          </tbody>
        </table>
      </div>
      <p class="text-xs text-white/50">${translate("events_board.rules_summary")}</p>
    `;
  }

  private renderRow(entry: EventLeaderboardEntry, isOwn: boolean) {
    // The rank comes from the entry, not from the row's position, so the extra row shows the
    // player's real rank.
    const { rank, username, public_id, points } = entry;
    return html`
      <tr data-current-user=${isOwn}>
        <td>#${localNumber(rank)}</td>
        <td>
          <button
            type="button"
            class="event-player"
            dir="auto"
            @click=${() => openPlayerProfile(public_id)}
          >
            ${username}
          </button>
        </td>
        <td><b>${localNumber(points)}</b> ${translate("events_board.points_abbr")}</td>
      </tr>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "event-leaderboard-list": EventLeaderboardList;
  }
}
