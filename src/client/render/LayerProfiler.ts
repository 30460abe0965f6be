/** Milliseconds by the name of a layer, or of a part of its work. */
export type Timings = Record<string, number>;

/** Receives the measured times, to show them to the player. */
export interface TimingSink {
  updateFrameMetrics(frameMs: number, layers: Timings): void;
  /** The frames since the last tick, and how long each layer took to draw them. */
  updateRenderPerTickMetrics(frames: number, layers: Timings): void;
  updateTickLayerMetrics(layers: Timings): void;
}

export function addTiming(timings: Timings, name: string, ms: number): void {
  timings[name] = (timings[name] ?? 0) + ms;
}

let enabled = false;
let timings: Timings = {};

/** Adds up how long each layer takes. Measures nothing until it is enabled. */
export const LayerProfiler = {
  setEnabled(flag: boolean): void {
    enabled = flag;
  },

  isEnabled(): boolean {
    return enabled;
  },

  clear(): void {
    if (enabled) timings = {};
  },

  record(name: string, ms: number): void {
    if (enabled && Number.isFinite(ms)) addTiming(timings, name, ms);
  },

  /** The current time, or 0 while disabled. `end` records nothing for a start of 0. */
  start(): number {
    return enabled ? performance.now() : 0;
  },

  end(name: string, start: number): void {
    if (enabled && start !== 0) LayerProfiler.record(name, performance.now() - start);
  },

  consume(): Timings {
    if (!enabled) return {};
    const consumed = timings;
    timings = {};
    return consumed;
  },
};
