/*
 * Turns the collected metrics into a report and decides whether the session counts as degraded.
 * `degradedSessionState` keeps the start of each problem in the shared `problems` map, so its
 * result depends on earlier calls and not just on the current values. Building a report calls it
 * too, and can therefore start or end such a measurement.
 */
import { CLIENT_CAPABILITIES } from "../../../protocol/connection/connection";
import { isLocalAppOrigin } from "../../foundation/staticAssetUrls";
import { isMobileLayout, isTabHidden } from "../device/deviceProfile";
import { performanceMetrics } from "./performanceMetrics";
import { renderQualityLevel } from "./renderQuality";

export type DegradationReason = "low_fps" | "high_backlog" | "tick_over_budget";

export interface DegradedSession {
  active: boolean;
  reasons: DegradationReason[];
  /** A value of `performance.now()`. */
  sinceMs?: number;
  durationMs: number;
}

/** A problem counts after a minimum duration. It is measured only by calls of this function. */
export function degradedSessionState(now: number): DegradedSession {
  const { currentFps, simulation, problems } = performanceMetrics;
  const durationOf = (problem: string, exists: boolean) => {
    // A problem that has ended is forgotten, so it starts again from 0 when it returns.
    if (!exists) problems.delete(problem);
    else if (!problems.has(problem)) problems.set(problem, now);
    // Without an entry, the fallback `now` makes the duration 0.
    return now - (problems.get(problem) ?? now);
  };
  // A frame rate of 0 is the initial value, so it doesn't count as low.
  const conditions: [DegradationReason, exists: boolean, minDurationMs: number][] = [
    ["low_fps", currentFps > 0 && currentFps < 30, 10_000],
    ["high_backlog", simulation.pendingTurns > 5, 5_000],
    ["tick_over_budget", simulation.tickExecutionDuration > 100, 10_000],
  ];
  // Every condition passes through `durationOf` on each call, which keeps all start times current.
  // If a low frame rate is first seen at 1,000 ms, it becomes a reason from 11,000 ms on.
  const reasons = conditions
    .filter(([reason, exists, minDurationMs]) => durationOf(reason, exists) >= minDurationMs)
    .map(([reason]) => reason);
  const active = reasons.length > 0;
  // Measured from the first call that found a reason, not from the start of the problem. If that
  // call was at 11,000 ms, a call at 15,000 ms gives a duration of 4,000 and `sinceMs` 11,000.
  const durationMs = durationOf("degraded", active);
  return { active, reasons, ...(active && { sinceMs: now - durationMs }), durationMs };
}

/** The player can copy this report to show why the game is slow. */
export function buildPerformanceReport() {
  const metrics = performanceMetrics;
  const { simulation, currentFps, averageFps60s, frameTimes, payloads } = metrics;
  const hiddenTab = isTabHidden();
  const renderingQuality = renderQualityLevel({
    fps: currentFps,
    pendingTurns: simulation.pendingTurns,
    hiddenTab,
  });
  return {
    timestamp: new Date().toISOString(),
    degradedSession: degradedSessionState(performance.now()),
    renderingQuality,
    runtime: {
      appMode: isLocalAppOrigin(),
      mobileLayout: isMobileLayout(),
      hiddenTab,
      deviceProfile: renderingQuality === "normal" ? "normal" : "reduced-or-stressed",
    },
    simulation: {
      pendingTurns: simulation.pendingTurns,
      tickExecutionAvgMs: simulation.tickExecutionDuration,
      tickExecutionMaxMs: metrics.tickExecutionMax,
      tickDelayAvgMs: simulation.tickDelay,
      tickDelayMaxMs: metrics.tickDelayMax,
      currentFps,
      averageFps60s,
      currentTps: simulation.currentTps,
      averageTps60s: simulation.averageTps60s,
    },
    render: {
      frameTimeMs: frameTimes.at(-1) ?? 0,
      frameP50Ms: percentile(frameTimes, 50),
      frameP95Ms: percentile(frameTimes, 95),
      frameMaxMs: percentile(frameTimes, 100),
      renderPerTickLast: metrics.renderPerTickLast,
      topRenderLayers: metrics.topRenderLayers,
      topTickLayers: metrics.topTickLayers,
    },
    game: metrics.game,
    payloads: Object.keys(payloads).length > 0 ? payloads : undefined,
    capabilityVersion: Object.entries(CLIENT_CAPABILITIES)
      .filter(([, isOn]) => isOn)
      .map(([name]) => name)
      .sort()
      .join(),
  };
}

/** Uses the nearest-rank method. */
function percentile(values: readonly number[], percent: number): number | undefined {
  // Sorts a copy, because `frameTimes` has to stay in order of arrival. The default sort would
  // compare the numbers as text.
  const sorted = [...values].sort((a, b) => a - b);
  // With 120 values, the 95th percentile is at index 114 - 1 = 113. `Math.max` keeps the index at
  // 0 or above, and an empty list gives `undefined`.
  const value = sorted[Math.max(0, Math.ceil((percent * sorted.length) / 100) - 1)];
  // Rounds to two decimals: 16.6667 becomes 16.67.
  return value === undefined ? undefined : Math.round(value * 100) / 100;
}
