import type { TimingSink, Timings } from "../../src/client/render/LayerProfiler";
import type { MatchPanel } from "../../src/client/render/panels";

export interface LayerCost {
  /** Milliseconds in all, with what the canvas does. */
  frames: number;
  ticks: number;
  longestTick: number;
}

/** Stands where a match has its performance overlay, and keeps what the renderer tells it. */
export class LayerCosts extends HTMLElement implements MatchPanel, TimingSink {
  costs: Record<string, LayerCost> = {};

  enterMatch(): void {}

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
    this.costs[name] ??= { frames: 0, ticks: 0, longestTick: 0 };
    return this.costs[name];
  }
}

customElements.define("performance-overlay", LayerCosts);
