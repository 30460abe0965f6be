import type { GameDiagnosticsSnapshot } from "./gameDiagnosticsSnapshot";

const keptFrames = 120;
const keptLayers = 10;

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

/** What one layer costs, in milliseconds. */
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

/** What the connection brings, in bytes and turns. */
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
    /** The latest, the last one at the end. */
    frameTimes: [] as number[],
    topRenderLayers: [] as readonly LayerCost[],
    topTickLayers: [] as readonly LayerCost[],
    renderPerTickLast: undefined as LayerMetrics["renderPerTickLast"],
    game: undefined as GameDiagnosticsSnapshot | undefined,
    payloads: {} as PayloadMetrics,
    /** Since when a report has seen each kind of trouble, by the page's steady clock. */
    troubles: new Map<string, number>(),
  };
}

/** What the running match costs on this device. Only the functions here write it. */
export let performanceMetrics = emptyMetrics();

export function resetPerformanceMetrics(): void {
  performanceMetrics = emptyMetrics();
}

export function recordSimulationMetrics(metrics: SimulationMetrics): void {
  const { simulation } = performanceMetrics;
  for (const name of Object.keys(simulation) as (keyof SimulationMetrics)[]) {
    simulation[name] = metrics[name] ?? simulation[name];
  }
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
  if (frameTimes.length > keptFrames) frameTimes.shift();
  Object.assign(performanceMetrics, { currentFps, averageFps60s });
}

export function recordLayerMetrics(metrics: LayerMetrics): void {
  const { renderLayers, tickLayers, renderPerTickLast } = metrics;
  if (renderLayers) performanceMetrics.topRenderLayers = renderLayers.slice(0, keptLayers);
  if (tickLayers) performanceMetrics.topTickLayers = tickLayers.slice(0, keptLayers);
  if (renderPerTickLast) performanceMetrics.renderPerTickLast = renderPerTickLast;
}

export function recordGameSnapshot(snapshot: GameDiagnosticsSnapshot): void {
  performanceMetrics.game = snapshot;
}

export function recordPayloadMetrics(fields: PayloadMetrics): void {
  Object.assign(performanceMetrics.payloads, fields);
}

/** 0 for what is no JSON. */
export function jsonByteLength(value: unknown): number {
  try {
    return new TextEncoder().encode(JSON.stringify(value)).length;
  } catch {
    return 0;
  }
}
