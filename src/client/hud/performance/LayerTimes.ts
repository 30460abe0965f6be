import type { Timings } from "../../render/LayerProfiler";
import type { LayerCost } from "../../session/quality/performanceMetrics";

/** In the average, the latest time weighs most. */
const LATEST_WEIGHT = 0.2;

/** What each layer costs, in milliseconds. */
export class LayerTimes {
  /** What the last round brought. */
  last: Timings = {};
  private readonly stats = new Map<string, LayerCost>();

  fold(timings: Timings): void {
    this.last = timings;
    for (const [name, ms] of Object.entries(timings)) {
      const known = this.stats.get(name);
      if (!known) {
        this.stats.set(name, { name, avg: ms, max: ms, total: ms });
        continue;
      }
      known.avg += LATEST_WEIGHT * (ms - known.avg);
      known.max = Math.max(known.max, ms);
      known.total += ms;
    }
  }

  get isEmpty(): boolean {
    return this.stats.size === 0;
  }

  get lastTotal(): number {
    return Object.values(this.last).reduce((sum, ms) => sum + ms, 0);
  }

  averageOf(name: string): number {
    return this.stats.get(name)?.avg ?? 0;
  }

  /** The dearest first. */
  computeLayerBreakdown(): LayerCost[] {
    return Array.from(this.stats.values(), (cost) => ({ ...cost })).sort(
      (a, b) => b.total - a.total,
    );
  }
}
