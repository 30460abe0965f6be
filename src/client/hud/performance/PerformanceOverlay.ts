/*
 * Draws a movable panel with frame rates, tick rates and layer times, and passes the same
 * measurements on to the performance metrics. Times arrive through the `update...` methods and
 * through `TickMetricsEvent`, and go into rate and layer statistics only while the panel is
 * visible. Those statistics aren't reactive state, so `updateFrameMetrics` redraws the panel at
 * intervals. `setVisible` also switches the `LayerProfiler`, so visibility must not be changed
 * without it. The statistics last until `handleReset`, even if the panel is hidden in between.
 */
import { html, nothing, type TemplateResult } from "lit";
import { customElement, query, state } from "lit/decorators.js";
import { styleMap } from "lit/directives/style-map.js";
import { clamp } from "../../../simulation/basics/numbers";
import type { EventBus } from "../../foundation/EventBus";
import { copyText } from "../../foundation/platform/copyText";
import type { TextKeyPart } from "../../foundation/text/textKeys";
import { type TextParams, translate } from "../../foundation/text/translate";
import { onWindow } from "../../kit/pageListeners";
import { LayerProfiler, type TimingSink, type Timings } from "../../render/LayerProfiler";
import { TogglePerformanceOverlayEvent } from "../../session/events/inputEvents";
import { TickMetricsEvent } from "../../session/events/screenEvents";
import {
  recordFrameMetrics,
  recordLayerMetrics,
  recordSimulationMetrics,
} from "../../session/quality/performanceMetrics";
import { buildPerformanceReport } from "../../session/quality/performanceReport";
import { MatchElement } from "../panel/MatchElement";
import { stayOnMap } from "../sidebars/sideButton";
import { followPointer } from "./followPointer";
import { LayerTimes } from "./LayerTimes";
import { renderLayerTable } from "./layerTable";
import { overlayStyles } from "./overlayStyles";
import { FrameRates, rounded, TickRates } from "./rates";

/**
 * The key under which `choose` stores the visibility and which `followSetting` waits for.
 */
const SETTING = "settings.performanceOverlay";
const DEFAULT_WIDTH = 460;
/**
 * In pixels: the first position of the panel, and the gap that it keeps to the edges of the
 * window.
 */
const MARGIN = 8;
const COPY_STATUS_MS = 2000;
/** Rare enough that the overlay hardly changes the times that it measures. */
const REFRESH_MS = 200;

const text = (key: TextKeyPart<"performance_overlay.">, params?: TextParams) =>
  translate(`performance_overlay.${key}`, params);

/** Shows how fast the match runs on this device, and how long each layer takes. */
@customElement("performance-overlay")
export class PerformanceOverlay extends MatchElement implements TimingSink {
  /**
   * As these styles are its own, `MatchElement` gives the panel a shadow root instead of drawing
   * it into the page.
   */
  static override styles = overlayStyles;

  @state() private isVisible = false;
  @state() private isDragging = false;
  /**
   * The place where the last drag left the panel. `render` limits it to the window again without
   * changing it here.
   */
  @state() private position = { x: MARGIN, y: MARGIN };
  /** Null until the player has changed the width. */
  @state() private overlayWidthPx: number | null = null;
  @state() private copyStatus: "idle" | "success" | "error" = "idle";
  /**
   * Updated only when a snapshot is built, so the notice can't appear before the first copy.
   */
  @state() private degradedSessionActive = false;
  @state() private renderLayersExpanded = false;
  @state() private tickLayersExpanded = false;
  @query(".panel") private readonly panel!: HTMLElement | null;

  /**
   * The last known count. It is kept when an update comes without one.
   */
  private pendingTurns = 0;
  private frames = new FrameRates();
  private ticks = new TickRates();
  private layerStats = new LayerTimes();
  private tickLayerStats = new LayerTimes();
  /** The times of all frames between two ticks, added up. */
  private renderPerTickLayerStats = new LayerTimes();
  /**
   * How many frames the times in `renderPerTickLayerStats` add up.
   */
  private renderLastTickFrameCount = 0;

  private copyStatusTimer: ReturnType<typeof setTimeout> | undefined;
  /**
   * On the clock of `performance.now()`, in milliseconds.
   */
  private refreshedAt = 0;
  /** Aborted to end a drag of the panel or of its edge. */
  private drag: AbortController | null = null;

  /**
   * Without this, the timer and a running drag would go on changing an element that has left the
   * page.
   */
  override disconnectedCallback(): void {
    clearTimeout(this.copyStatusTimer);
    this.drag?.abort();
    super.disconnectedCallback();
  }

  /**
   * Takes the visibility from the stored setting. It needs the match from `enterMatch`; without
   * one the panel stays hidden.
   */
  override init(): void {
    this.setVisible(this.match?.userSettings.performanceOverlay() ?? false);
  }

  protected override listen(eventBus: EventBus, signal: AbortSignal): void {
    // Reads `isVisible` when the event arrives, so each event flips the current state.
    eventBus.on(TogglePerformanceOverlayEvent, () => this.choose(!this.isVisible), signal);
    eventBus.on(TickMetricsEvent, this.onTickMetrics, signal);
  }

  /**
   * An arrow function, because the event bus gets it as a bare callback and `this` must still be
   * the panel.
   */
  private readonly onTickMetrics = (event: TickMetricsEvent): void => {
    this.updateTickMetrics(event.tickExecutionDuration, event.tickDelay, event.pendingTurns);
  };

  /**
   * Calls `setVisible` and not `choose`, so that a change of the setting isn't written back to the
   * settings.
   */
  @onWindow("user-settings-changed")
  followSetting({ detail: { key, value } }: WindowEventMap["user-settings-changed"]): void {
    // Without a match there is nothing to measure.
    if (this.match && key === SETTING) this.setVisible(value === true);
  }

  setVisible(visible: boolean): void {
    this.isVisible = visible;
    // Layer times are used only while the panel is visible, so the profiler runs only then.
    LayerProfiler.setEnabled(visible);
    // A hidden panel must not go on following the pointer.
    if (!visible) this.drag?.abort();
  }

  /**
   * For choices made on the panel or with the toggle event: unlike `setVisible`, it also stores
   * the setting. Without a match, nothing is stored.
   */
  private choose(visible: boolean): void {
    this.setVisible(visible);
    this.match?.userSettings.set(SETTING, visible);
  }

  // Measured times.

  updateFrameMetrics(frameMs: number, layers: Timings): void {
    // Read before this frame is recorded below, so the rates cover the frames up to the one
    // before. While the panel is hidden, only the frame time is new.
    const { currentFPS, averageFPS } = this.frames;
    recordFrameMetrics({
      frameTimeMs: rounded(frameMs),
      currentFps: currentFPS,
      averageFps60s: averageFPS,
    });
    if (!this.isVisible) return;
    const now = performance.now();
    this.frames.record(now);
    this.layerStats.record(layers);
    // Every frame is recorded, but few cause a redraw. With frames of 16 ms, the twelfth comes
    // after 192 ms and is skipped, and the thirteenth redraws after 208 ms.
    if (now - this.refreshedAt < REFRESH_MS) return;
    this.refreshedAt = now;
    this.requestUpdate();
  }

  updateRenderPerTickMetrics(frames: number, layers: Timings): void {
    if (!this.isVisible) return;
    this.renderLastTickFrameCount = frames;
    this.renderPerTickLayerStats.record(layers);
  }

  updateTickLayerMetrics(layers: Timings): void {
    if (this.isVisible) this.tickLayerStats.record(layers);
  }

  updateTickMetrics(
    tickExecutionDuration?: number,
    tickDelay?: number,
    pendingTurns?: number,
  ): void {
    // Stored even while the panel is hidden, so that it shows the latest count as soon as it
    // opens.
    this.pendingTurns = pendingTurns ?? this.pendingTurns;
    if (!this.isVisible) {
      // Without statistics there are no means or rates to report, so the values of this single
      // tick are passed on as they came.
      recordSimulationMetrics({ tickExecutionDuration, tickDelay, pendingTurns });
      return;
    }
    const { ticks } = this;
    ticks.record(performance.now());
    // A missing time is left out. Counting it as 0 would pull the mean down.
    if (tickExecutionDuration !== undefined) ticks.execution.push(tickExecutionDuration);
    if (tickDelay !== undefined) ticks.delay.push(tickDelay);
    recordSimulationMetrics({
      pendingTurns: this.pendingTurns,
      tickExecutionDuration: rounded(ticks.execution.mean),
      tickDelay: rounded(ticks.delay.mean),
      currentTps: ticks.currentTPS,
      averageTps60s: ticks.averageTPS,
    });
  }

  // Actions of the player.

  private readonly handleReset = (): void => {
    // New objects drop all averages and maxima at once. The position, the width and the pending
    // turns are kept. If both tables were already closed, no reactive state changes here, and the
    // empty statistics show at the next refresh.
    this.frames = new FrameRates();
    this.ticks = new TickRates();
    this.layerStats = new LayerTimes();
    this.tickLayerStats = new LayerTimes();
    this.renderPerTickLayerStats = new LayerTimes();
    this.renderLastTickFrameCount = 0;
    this.renderLayersExpanded = false;
    this.tickLayersExpanded = false;
  };

  /**
   * Also changes state: it hands over the layer times and updates the notice about a degraded
   * session.
   */
  buildPerformanceSnapshot() {
    const { last, lastTotal } = this.renderPerTickLayerStats;
    // Must come before `buildPerformanceReport`: during the match the layer times stay in this
    // element, and only this call adds them to the metrics.
    recordLayerMetrics({
      renderLayers: this.layerStats.computeLayerBreakdown(),
      tickLayers: this.tickLayerStats.computeLayerBreakdown(),
      renderPerTickLast: {
        frames: this.renderLastTickFrameCount,
        layerTotalMs: lastTotal,
        layers: { ...last },
      },
    });
    const report = buildPerformanceReport();
    this.degradedSessionActive = report.degradedSession.active;
    return report;
  }

  /**
   * The snapshot is built inside the `try`, so a failure there shows the same error label as a
   * failure to copy.
   */
  private readonly handleCopyJson = async (): Promise<void> => {
    try {
      await copyText(JSON.stringify(this.buildPerformanceSnapshot(), null, 2));
      this.copyStatus = "success";
    } catch (error) {
      console.warn("Failed to copy performance snapshot", error);
      this.copyStatus = "error";
    }
    // Restarts the time for the label. After clicks at 0 and 1500 ms, it resets at 3500 ms; the
    // first timer would have reset it at 2000 ms.
    clearTimeout(this.copyStatusTimer);
    this.copyStatusTimer = setTimeout(() => {
      this.copyStatus = "idle";
    }, COPY_STATUS_MS);
  };

  private readonly handleDragPointerDown = (press: PointerEvent): void => {
    // The start is fixed at the press, and each move is measured from there. If the pointer goes
    // past an edge and comes back, the panel is under it at the same spot as before. From x = 8, a
    // move from 100 to 150 gives 58.
    const { x, y } = this.position;
    this.isDragging = true;
    const move = ({ clientX, clientY }: PointerEvent) => {
      this.position = this.keepOnScreen({
        x: x + clientX - press.clientX,
        y: y + clientY - press.clientY,
      });
    };
    // Kept so that hiding or removing the panel can end the drag.
    this.drag = followPointer(press, move, () => {
      this.isDragging = false;
    });
  };

  private readonly handleResizePointerDown = (press: PointerEvent): void => {
    // The width as drawn, which can be smaller than the chosen one in a narrow window.
    const startWidth = this.panel?.getBoundingClientRect().width ?? DEFAULT_WIDTH;
    const left = clamp(this.position.x, MARGIN, innerWidth);
    // The space to the right of the panel, but at least 120. A window of 1000 with the panel at 8
    // leaves 984.
    const maxWidth = Math.max(120, innerWidth - left - MARGIN);
    const resize = ({ clientX }: PointerEvent) => {
      const width = startWidth + clientX - press.clientX;
      // The lower limit is 260, or the whole space if that is smaller. With a space of 192, both
      // limits are 192 and the width is fixed.
      this.overlayWidthPx = clamp(width, Math.min(260, maxWidth), maxWidth);
    };
    this.drag = followPointer(press, resize, () => {});
  };

  /**
   * Limits the width only for drawing: 460 becomes 384 in a window of 400. The chosen width is
   * kept and returns when the window grows.
   */
  private get width(): number {
    return Math.min(this.overlayWidthPx ?? DEFAULT_WIDTH, innerWidth - 2 * MARGIN);
  }

  /**
   * The outer `Math.max` keeps the upper limit from falling below `MARGIN` in a tiny window. With
   * a width of 460 in a window of 1000 by 800, x goes from 8 to 532 and y from 8 to 700. The
   * bottom of a high panel may leave the window.
   */
  private keepOnScreen({ x, y }: { x: number; y: number }) {
    return {
      x: clamp(x, MARGIN, Math.max(MARGIN, innerWidth - this.width - MARGIN)),
      y: clamp(y, MARGIN, Math.max(MARGIN, innerHeight - 100)),
    };
  }

  override render(): TemplateResult | typeof nothing {
    if (!this.isVisible) return nothing;
    // Limited again here, because the window may have shrunk since the last drag.
    const { x, y } = this.keepOnScreen(this.position);
    const place = { left: `${x}px`, top: `${y}px`, width: `${this.width}px` };
    const copyLabels = { idle: "copy_clipboard", success: "copied", error: "failed_copy" } as const;
    return html`
      <div
        class="panel ${this.isDragging ? "dragging" : ""}"
        style=${styleMap(place)}
        @mousedown=${stayOnMap}
      >
        <div class="handle" @pointerdown=${this.handleDragPointerDown}></div>
        <button class="reset" @click=${this.handleReset}>${text("reset")}</button>
        <button class="copy" title=${text("copy_json_title")} @click=${this.handleCopyJson}>
          ${text(copyLabels[this.copyStatus])}
        </button>
        <button class="close" aria-label=${translate("common.close")} @click=${() => this.choose(false)}>
          ×
        </button>
        <div class="content">
          ${this.renderRates()}
          ${
            this.degradedSessionActive
              ? html`<p class="bad">${text("degraded_session")}</p>`
              : nothing
          }
          ${this.renderDrawnLayers()}
          ${this.renderTickedLayers()}
        </div>
        <div class="edge" @pointerdown=${this.handleResizePointerDown}></div>
      </div>
    `;
  }

  /**
   * The frame time is rated as a rate, with the same limits as the FPS: 20 ms is 50 frames per
   * second, so a warning. More than one pending turn is a warning too.
   */
  private renderRates(): TemplateResult {
    const { frames, ticks, pendingTurns } = this;
    const { execution, delay } = ticks;
    return html`
      <p>${text("fps")} ${colored(frames.currentFPS, 55, 30)}</p>
      <p>${text("avg_60s")} ${colored(frames.averageFPS, 55, 30)}</p>
      <p>
        ${text("frame")}
        <b class=${rating(1000 / frames.frameTime, 55, 30)}>${frames.frameTime}ms</b>
      </p>
      <p>
        ${text("tps")} ${colored(ticks.currentTPS, 18, 10)}
        (${text("tps_avg_60s")} ${ticks.averageTPS})
      </p>
      <p>
        ${text("tick_exec")} ${execution.mean.toFixed(2)}ms
        (${text("max_label")} ${Math.round(execution.max)}ms)
      </p>
      <p>
        ${text("tick_delay")} ${delay.mean.toFixed(2)}ms
        (${text("max_label")} ${Math.round(delay.max)}ms)
      </p>
      <p>
        ${text("pending_turns")}
        <b class=${pendingTurns > 1 ? "warning" : "good"}>${pendingTurns}</b>
      </p>
    `;
  }

  private renderDrawnLayers(): TemplateResult | typeof nothing {
    // The summary and the last times come from the frames of one tick added up, while `costs`
    // holds the times of single frames.
    const perTick = this.renderPerTickLayerStats;
    const summary = { frames: this.renderLastTickFrameCount, ms: perTick.lastTotal.toFixed(2) };
    return renderLayerTable({
      label: text("layers_header"),
      summary: text("render_layers_summary", summary),
      columns: text("render_layers_table_header"),
      costs: this.layerStats,
      last: { name: "last tick render", times: perTick.last },
      perTick,
      isOpen: this.renderLayersExpanded,
      onToggle: () => {
        this.renderLayersExpanded = !this.renderLayersExpanded;
      },
    });
  }

  private renderTickedLayers(): TemplateResult | typeof nothing {
    const costs = this.tickLayerStats;
    // Counts the layers that were timed in the last tick, not all layers seen so far.
    const summary = { count: Object.keys(costs.last).length, ms: costs.lastTotal.toFixed(2) };
    return renderLayerTable({
      label: text("tick_layers_header"),
      summary: text("tick_layers_summary", summary),
      columns: text("tick_layers_table_header"),
      costs,
      last: { name: "last tick", times: costs.last },
      isOpen: this.tickLayersExpanded,
      onToggle: () => {
        this.tickLayersExpanded = !this.tickLayersExpanded;
      },
    });
  }
}

/**
 * Higher is better, and both limits are inclusive: with 55 and 30, 55 is good, 54 and 30 are
 * warnings, and 29 is bad. `good` must not be below `fair`.
 */
function rating(value: number, good: number, fair: number): "good" | "warning" | "bad" {
  if (value >= good) return "good";
  return value >= fair ? "warning" : "bad";
}

function colored(value: number, good: number, fair: number): TemplateResult {
  return html`<b class=${rating(value, good, fair)}>${value}</b>`;
}

/**
 * Lets TypeScript infer the class from the tag name, for example in `document.querySelector`.
 */
declare global {
  interface HTMLElementTagNameMap {
    "performance-overlay": PerformanceOverlay;
  }
}
