/*
 * Tells the player about a lost or lagging connection, with a progress bar once many turns are
 * missing. Two inputs meet here: a window event sets `phase`, and `tick` sets `percent` from how
 * far the match is behind. `tick` also reports each result to the session's overlay module, and
 * `render` asks that module whether a notice may appear at all. A message is drawn only if the
 * phase has a text and the module agrees.
 */
import { html, nothing, type TemplateResult } from "lit";
import { customElement, state } from "lit/decorators.js";
import { staticAssetUrl } from "../../foundation/staticAssets";
import type { TextKey } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import { onWindow } from "../../kit/pageListeners";
import { notifyGameTick, shouldShowOverlay } from "../../session/overlay/connectionOverlay";
import type { ConnectionPhase } from "../../session/overlay/GameConnectionOverlay";
import type { GameView } from "../../session/view/GameView";
import { MatchElement } from "../panel/MatchElement";

/**
 * A phase without an entry, such as `hidden`, has no message, so `render` draws nothing for it.
 */
const messageKeys: Partial<Record<ConnectionPhase, TextKey>> = {
  reconnecting: "connection_overlay.reconnecting",
  syncing: "connection_overlay.syncing",
  resyncing: "connection_overlay.resyncing",
  paused: "connection_overlay.paused",
};

/** Fewer missed turns are played so quickly that a progress bar would only flash. */
const minTurnsForProgress = 100;

/** Shows the state of the connection. The match below stays usable. */
@customElement("connection-status-overlay")
export class ConnectionStatusOverlay extends MatchElement {
  @state() private phase: ConnectionPhase = "hidden";
  /** The percentage of the missed turns that is already played. Null if only few were missed. */
  @state() private percent: number | null = null;
  /**
   * The tick at which the current backlog was first measured. It has a meaning only while
   * `percent` is not null.
   */
  private firstMissedTick = 0;

  @onWindow("game-connection-state")
  showPhase({ detail }: CustomEvent<{ phase: ConnectionPhase }>): void {
    this.phase = detail.phase;
  }

  protected override resetForMatch(): void {
    // Null makes the next long backlog record a new starting tick, so ticks of the former match
    // can't count as progress. The phase stays as it is, since only the window event changes it.
    this.percent = null;
  }

  /** A fast replay is always behind, which says nothing about the connection. */
  tick(): void {
    // During a pause, `percent` keeps its last value and the overlay module hears of no tick.
    if (!this.match || this.phase === "paused") return;
    const { game } = this.match;
    const isBehind = !game.config().isReplay() && game.isCatchingUp();
    notifyGameTick(isBehind);
    this.percent = isBehind ? this.measureProgress(game) : null;
  }

  private measureProgress(game: GameView): number | null {
    const missing = game.pendingTurns();
    // The minimum applies only when a backlog begins. Once the bar is there, it stays below 100
    // missing turns too, until `tick` finds the match up to date. The comparison is with null
    // because 0 is a valid percentage.
    if (this.percent === null) {
      if (missing < minTurnsForProgress) return null;
      this.firstMissedTick = game.ticks();
    }
    const played = game.ticks() - this.firstMissedTick;
    // With 400 turns missing at tick 1000, the bar starts at 0. At tick 1100 with 300 left, it
    // shows 100 of 400, so 25. Turns that arrive meanwhile raise `missing` and can move the bar
    // back.
    return Math.floor((100 * played) / (played + missing));
  }

  override render(): TemplateResult | typeof nothing {
    const messageKey = messageKeys[this.phase];
    if (!messageKey || !shouldShowOverlay()) return nothing;
    const isPaused = this.phase === "paused";
    return html`
      ${
        isPaused
          ? html`<div
              class="pointer-events-none fixed inset-0 z-[9997] bg-black/30 backdrop-blur-[2px]"
            ></div>`
          : nothing
      }
      <div dir="ltr" class="match-notice pointer-events-none z-[9997]">
        <div
          role="status"
          class="flex max-w-full items-center gap-3 rounded-2xl border border-white/10
            bg-page/90 px-4 py-2.5 text-sm font-semibold text-ink-strong shadow-raised"
        >
          <img
            class="size-7 ${isPaused ? "" : "animate-pulse"}"
            src=${staticAssetUrl("/resources/images/QuellmarkLoadingMark.webp")}
            alt=""
          />
          <div>
            <span dir="auto">${translate(messageKey)}</span>
            ${this.percent === null ? nothing : renderProgress(this.percent)}
          </div>
        </div>
      </div>
    `;
  }
}

function renderProgress(percent: number): TemplateResult {
  return html`
    <div
      role="progressbar"
      aria-valuenow=${percent}
      class="mt-1.5 h-1 overflow-hidden rounded-full bg-line"
    >
      <div class="h-full rounded-full bg-accent-bright" style="width: ${percent}%"></div>
    </div>
  `;
}

declare global {
  interface HTMLElementTagNameMap {
    "connection-status-overlay": ConnectionStatusOverlay;
  }
}
