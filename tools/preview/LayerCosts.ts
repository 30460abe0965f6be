/*
 * Adds up the milliseconds reported for each named layer, separately for frames and for ticks, and
 * keeps the longest tick. Totals are not reset here, so they cover the whole life of the object.
 */
import type { TimingSink, Timings } from "../../src/client/render/LayerProfiler";

export interface LayerCost {
  /** Total milliseconds, including canvas calls. */
  frames: number;
  /**
   * Total milliseconds spent on ticks, not a count of them.
   */
  ticks: number;
  longestTick: number;
}

/** Collects the times that the renderer reports to the page's performance overlay. */
export class LayerCosts implements TimingSink {
  readonly costs: Record<string, LayerCost> = {};

  updateFrameMetrics(_frameMs: number, layers: Timings): void {
    for (const [name, ms] of Object.entries(layers)) this.of(name).frames += ms;
  }

  updateRenderPerTickMetrics(): void {}

  updateTickLayerMetrics(layers: Timings): void {
    for (const [name, ms] of Object.entries(layers)) {
      const cost = this.of(name);
      cost.ticks += ms;
      cost.longestTick = Math.max(cost.longestTick, ms);
    }
  }

  private of(name: string): LayerCost {
    // Creates the entry at a layer's first report. Later reports get the same object and change it
    // in place.
    this.costs[name] ??= { frames: 0, ticks: 0, longestTick: 0 };
    return this.costs[name];
  }
}
