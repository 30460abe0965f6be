/** Milliseconds by the name of what took them. */
export type Timings = Record<string, number>;

/** Whoever shows what the picture costs. */
export interface TimingSink {
  updateFrameMetrics(frameMs: number, layers: Timings): void;
  /** What was drawn since the layers last ticked. */
  updateRenderPerTickMetrics(frames: number, layers: Timings): void;
  updateTickLayerMetrics(layers: Timings): void;
}

export function addTiming(timings: Timings, name: string, ms: number): void {
  timings[name] = (timings[name] ?? 0) + ms;
}

let enabled = false;
let timings: Timings = {};

/** Adds up what the layers cost. It costs nothing itself until somebody wants to know. */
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

  /** 0 while nobody wants to know; `end` then records nothing. */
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
