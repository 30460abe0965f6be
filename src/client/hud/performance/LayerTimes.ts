import type { Timings } from "../../render/LayerProfiler";
import type { LayerCost } from "../../session/quality/performanceMetrics";

/** How much the latest time counts in the moving average, from 0 to 1. */
const LATEST_WEIGHT = 0.2;

/** How long each layer takes, in milliseconds. */
export class LayerTimes {
  /** The times of the last call of `record`. */
  last: Timings = {};
  private readonly stats = new Map<string, LayerCost>();

  record(timings: Timings): void {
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

  /** Sorted by total time, the slowest layer first. */
  computeLayerBreakdown(): LayerCost[] {
    return Array.from(this.stats.values(), (cost) => ({ ...cost })).sort(
      (a, b) => b.total - a.total,
    );
  }
}
