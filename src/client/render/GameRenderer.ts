import type { TransformHandler } from "../session/camera/TransformHandler";
import { RedrawGraphicsEvent } from "../session/events/inputEvents";
import type { MatchContext } from "../session/MatchContext";
import { layerTickIntervalMultiplier, renderQualityLevel } from "../session/quality/renderQuality";
import type { UiState } from "../session/UiState";
import { ContextLossOverlay } from "./ContextLossOverlay";
import type { Layer, NamedLayer } from "./Layer";
import { addTiming, LayerProfiler, type TimingSink, type Timings } from "./LayerProfiler";

const SLOW_FRAME_MS = 50;
/** The minimum time between two ticks of the layers while the match is far behind. */
const CATCH_UP_TICK_MS = 100;
/** No layer saves more states of the canvas context than this. */
const MAX_SAVED_STATES = 64;

/**
 * Draws a running match. The layers are drawn in every frame of the page, and ticked after
 * updates of the match.
 */
export class GameRenderer {
  private readonly context: CanvasRenderingContext2D;
  private readonly lossOverlay = new ContextLossOverlay();
  private readonly lastTicks = new Map<Layer, number>();
  private readonly failedLayers = new Set<Layer>();
  private frame = 0;
  private coalescedRenderScheduled = false;
  private lastTick = 0;
  private hasNewTick = true;
  private destroyed = false;
  private framesSinceLastTick = 0;
  private timingsSinceLastTick: Timings = {};

  constructor(
    private readonly match: MatchContext,
    readonly canvas: HTMLCanvasElement,
    private readonly layers: readonly NamedLayer[],
    private readonly timingSink: TimingSink,
  ) {
    // The map is opaque, and the browser draws a canvas without alpha faster.
    const context = canvas.getContext("2d", { alpha: false });
    if (!context) throw new Error("renderer_init_failed: 2d context not supported");
    this.context = context;
  }

  get uiState(): UiState {
    return this.match.uiState;
  }

  get transformHandler(): TransformHandler {
    return this.match.transformHandler;
  }

  initialize(): void {
    const { eventBus, signal } = this.match;
    eventBus.on(RedrawGraphicsEvent, this.redraw, signal);
    this.forEachLayer((layer) => layer.init?.());
    if (!this.canvas.isConnected) document.body.append(this.canvas);
    this.resizeCanvas();
    this.transformHandler.centerAll(0.9);
    addEventListener("resize", this.resizeCanvas, { signal });
    this.canvas.addEventListener("contextlost", this.handleContextLost, { signal });
    this.canvas.addEventListener("contextrestored", this.handleContextRestored, { signal });
    this.requestFrame();
  }

  readonly redraw = (): void => {
    this.forEachLayer((layer) => layer.redraw?.());
  };

  destroy(): void {
    if (this.destroyed) return;
    this.destroyed = true;
    this.lossOverlay.hide();
    cancelAnimationFrame(this.frame);
    this.forEachLayer((layer) => layer.destroy?.());
    this.canvas.remove();
    // Frees the memory of the canvas, although panels may still refer to this match.
    this.canvas.width = 0;
    this.canvas.height = 0;
  }

  // Ticks.

  tick(): void {
    this.coalescedRenderScheduled = false;
    this.runLayerTicks();
  }

  /** Ticks the layers at once, for the last update of a match. */
  flushPendingRenderTick(): void {
    this.tick();
  }

  /**
   * Ticks the layers once for all updates before the next frame. While the match is far behind,
   * the layers tick less often, so that the simulation catches up sooner.
   */
  scheduleCoalescedRenderTick(): void {
    if (this.coalescedRenderScheduled) return;
    this.coalescedRenderScheduled = true;
    const tick = () => {
      if (this.destroyed) return;
      if (this.match.game.isFarBehind() && performance.now() < this.lastTick + CATCH_UP_TICK_MS) {
        requestAnimationFrame(tick);
      } else {
        this.tick();
      }
    };
    requestAnimationFrame(tick);
  }

  private runLayerTicks(): void {
    const now = performance.now();
    this.lastTick = now;
    this.hasNewTick = true;
    const isProfiling = LayerProfiler.isEnabled();
    const { game } = this.match;
    // A paused match has no next tick, so no layer may skip this one.
    const intervalFactor = game.isPaused()
      ? 0
      : layerTickIntervalMultiplier(renderQualityLevel({ pendingTurns: game.pendingTurns() }));
    if (isProfiling) this.reportFrames();
    const timings: Timings = {};
    for (const { name, layer } of this.layers) {
      if (!layer.tick) continue;
      const interval = (layer.getTickIntervalMs?.() ?? 0) * intervalFactor;
      if (interval > 0 && now - (this.lastTicks.get(layer) ?? -Infinity) < interval) continue;
      this.lastTicks.set(layer, now);
      const start = isProfiling ? performance.now() : 0;
      try {
        layer.tick();
      } catch (error) {
        this.reportFailure(name, layer, error);
      }
      if (isProfiling) addTiming(timings, name, performance.now() - start);
    }
    game.clearPendingUnitRenderRecords();
    if (isProfiling) this.timingSink.updateTickLayerMetrics(timings);
  }

  private reportFrames(): void {
    this.timingSink.updateRenderPerTickMetrics(this.framesSinceLastTick, this.timingsSinceLastTick);
    this.framesSinceLastTick = 0;
    this.timingsSinceLastTick = {};
  }

  // Frames.

  private requestFrame(): void {
    this.frame = requestAnimationFrame(this.renderGame);
  }

  private readonly renderGame = (): void => {
    if (this.destroyed) return;
    this.requestFrame();
    const isUpToDate = !this.hasNewTick && !this.transformHandler.hasChanged();
    if (isUpToDate && this.match.game.isFarBehind()) return;
    this.hasNewTick = false;
    LayerProfiler.clear();
    const start = performance.now();
    this.drawLayers();
    this.transformHandler.resetChanged();
    const frameMs = performance.now() - start;
    if (LayerProfiler.isEnabled()) this.recordFrame(frameMs);
    if (frameMs > SLOW_FRAME_MS) {
      console.warn(`tick ${this.match.game.ticks()} took ${frameMs}ms to render frame`);
    }
  };

  private drawLayers(): void {
    const { context } = this;
    // Saves the initial state, which is restored when a layer fails.
    context.save();
    context.fillStyle = this.match.game.config().theme().backgroundColor().toHex();
    context.fillRect(0, 0, this.canvas.width, this.canvas.height);
    let inWorldSpace = false;
    for (const { name, layer } of this.layers) {
      if (!layer.renderLayer) continue;
      const start = LayerProfiler.start();
      try {
        const wantsWorldSpace = layer.shouldTransform?.() ?? false;
        if (wantsWorldSpace !== inWorldSpace) {
          inWorldSpace = wantsWorldSpace;
          if (inWorldSpace) this.enterWorldSpace();
          else context.restore();
        }
        layer.renderLayer(context);
      } catch (error) {
        this.reportFailure(name, layer, error);
        this.unwindContext();
        if (inWorldSpace) this.enterWorldSpace();
      }
      LayerProfiler.end(name, start);
    }
    if (inWorldSpace) context.restore();
    context.restore();
  }

  private enterWorldSpace(): void {
    this.context.save();
    this.transformHandler.handleTransform(this.context);
  }

  /** Restores the initial state, even if the failed layer had saved several states. */
  private unwindContext(): void {
    for (let i = 0; i < MAX_SAVED_STATES; i++) this.context.restore();
    this.context.save();
    this.context.beginPath();
  }

  private recordFrame(frameMs: number): void {
    const timings = LayerProfiler.consume();
    this.framesSinceLastTick++;
    for (const [name, ms] of Object.entries(timings)) {
      addTiming(this.timingsSinceLastTick, name, ms);
    }
    this.timingSink.updateFrameMetrics(frameMs, timings);
  }

  private readonly resizeCanvas = (): void => {
    this.canvas.width = innerWidth;
    this.canvas.height = innerHeight;
    this.transformHandler.updateCanvasBoundingRect();
  };

  private readonly handleContextLost = (): void => {
    // No `preventDefault` here: unlike a WebGL context, a 2D context would then stay lost.
    this.lossOverlay.show();
    cancelAnimationFrame(this.frame);
  };

  private readonly handleContextRestored = (): void => {
    this.redraw();
    this.lossOverlay.hide();
    this.requestFrame();
  };

  // Failures. One layer that fails must not stop the others.

  private forEachLayer(visit: (layer: Layer) => void): void {
    for (const { name, layer } of this.layers) {
      try {
        visit(layer);
      } catch (error) {
        this.reportFailure(name, layer, error);
      }
    }
  }

  private reportFailure(name: string, layer: Layer, error: unknown): void {
    if (this.failedLayers.has(layer)) return;
    this.failedLayers.add(layer);
    console.error(`${name} failed:`, error);
  }
}
