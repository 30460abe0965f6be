/*
 * Collects the latest measurements of a match in one module-level object. The `record` functions
 * each update their own part of it, and readers import `performanceMetrics` directly. Most values
 * are overwritten, but the two maxima and the list of frame times build up until
 * `resetPerformanceMetrics` replaces the whole object.
 */
import type { GameDiagnosticsSnapshot } from "./gameDiagnosticsSnapshot";

const maxFrameTimes = 120;
const maxLayers = 10;

export interface SimulationMetrics {
  pendingTurns?: number;
  tickExecutionDuration?: number;
  tickDelay?: number;
  currentTps?: number;
  averageTps60s?: number;
}

export interface FrameMetrics {
  frameTimeMs: number;
  currentFps?: number;
  averageFps60s?: number;
}

/** The time that one layer takes, in milliseconds. */
export interface LayerCost {
  name: string;
  avg: number;
  max: number;
  total: number;
}

export interface LayerMetrics {
  renderLayers?: readonly LayerCost[];
  tickLayers?: readonly LayerCost[];
  renderPerTickLast?: { frames: number; layerTotalMs: number; layers: Record<string, number> };
}

/** The amount of data from the server, in bytes and turns. */
export type PayloadMetrics = Partial<{
  lastStartMessageBytes: number;
  lastStartTurnCount: number;
  catchUpActive: boolean;
  catchUpTurnCount: number;
  lastNoopRangeSpan: number;
  noopQueueLength: number;
  maxNoopQueueLength: number;
  pendingTurnsOnNoopArrival: number;
  lastTurnMessageBytes: number;
  lastTurnDelayMs: number;
  noopGapReconnects: number;
}>;

function emptyMetrics() {
  return {
    simulation: {
      pendingTurns: 0,
      tickExecutionDuration: 0,
      tickDelay: 0,
      currentTps: 0,
      averageTps60s: 0,
    },
    tickExecutionMax: 0,
    tickDelayMax: 0,
    currentFps: 0,
    averageFps60s: 0,
    /** The times of the latest frames, the newest last. */
    frameTimes: [] as number[],
    topRenderLayers: [] as readonly LayerCost[],
    topTickLayers: [] as readonly LayerCost[],
    renderPerTickLast: undefined as LayerMetrics["renderPerTickLast"],
    game: undefined as GameDiagnosticsSnapshot | undefined,
    payloads: {} as PayloadMetrics,
    /** When each current problem was first reported, as a value of `performance.now()`. */
    problems: new Map<string, number>(),
  };
}

/** The measurements of the running match. Only the functions in this file change them. */
export let performanceMetrics = emptyMetrics();

export function resetPerformanceMetrics(): void {
  // Importers see the new object through the live binding. A reference that was stored before the
  // reset keeps the old values.
  performanceMetrics = emptyMetrics();
}

export function recordSimulationMetrics(metrics: SimulationMetrics): void {
  const { simulation } = performanceMetrics;
  // Goes through the known names, not those of `metrics`, so extra fields are ignored. A missing
  // value keeps the last one, while 0 is stored: after `{ pendingTurns: 4 }`, the report `{
  // tickDelay: 0 }` leaves `pendingTurns` at 4.
  for (const name of Object.keys(simulation) as (keyof SimulationMetrics)[]) {
    simulation[name] = metrics[name] ?? simulation[name];
  }
  // If the report has no duration, this compares the previous one again, which can't change the
  // maximum.
  performanceMetrics.tickExecutionMax = Math.max(
    performanceMetrics.tickExecutionMax,
    simulation.tickExecutionDuration,
  );
  performanceMetrics.tickDelayMax = Math.max(performanceMetrics.tickDelayMax, simulation.tickDelay);
}

export function recordFrameMetrics({
  frameTimeMs,
  currentFps = performanceMetrics.currentFps,
  averageFps60s = performanceMetrics.averageFps60s,
}: FrameMetrics): void {
  const { frameTimes } = performanceMetrics;
  frameTimes.push(frameTimeMs);
  // Each call adds one time, so removing one is enough: the 121st frame pushes out the first.
  if (frameTimes.length > maxFrameTimes) frameTimes.shift();
  Object.assign(performanceMetrics, { currentFps, averageFps60s });
}

export function recordLayerMetrics(metrics: LayerMetrics): void {
  const { renderLayers, tickLayers, renderPerTickLast } = metrics;
  // Keeps the first ten in the caller's order, without sorting. The copy is independent of later
  // changes to the caller's array.
  if (renderLayers) performanceMetrics.topRenderLayers = renderLayers.slice(0, maxLayers);
  if (tickLayers) performanceMetrics.topTickLayers = tickLayers.slice(0, maxLayers);
  if (renderPerTickLast) performanceMetrics.renderPerTickLast = renderPerTickLast;
}

export function recordGameSnapshot(snapshot: GameDiagnosticsSnapshot): void {
  performanceMetrics.game = snapshot;
}

export function recordPayloadMetrics(fields: PayloadMetrics): void {
  // Merges the fields into the earlier ones. Unlike in `recordSimulationMetrics`, a field that is
  // explicitly `undefined` overwrites the old value.
  Object.assign(performanceMetrics.payloads, fields);
}

/** Returns 0 if the value can't be converted to JSON. */
export function jsonByteLength(value: unknown): number {
  try {
    // Counts UTF-8 bytes, not characters: "é" gives 4, two for the quotation marks and two for the
    // letter. Cyclic objects and `BigInt` values throw and end in the `catch`.
    return new TextEncoder().encode(JSON.stringify(value)).length;
  } catch {
    return 0;
  }
}
