/*
 * Checks how load, frame rate, tab and device decide the render quality, and how recorded metrics
 * become reports. Each test imports its modules itself, after the fake page is in place. The
 * second test feeds one sequence into shared metrics, so its steps depend on their order.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { openFakePage } from "../../api/testing/fakePage";

beforeEach(() => {
  openFakePage();
  vi.stubGlobal("innerWidth", 1440);
});

it("reduces the render quality if the device is too slow", async () => {
  const { renderQualityLevel } = await import("./renderQuality");
  // The turn counts sit on both sides of the limits, 3 and 4, then 8 and 9. An fps of 0 is slow,
  // since only `undefined` means unmeasured. In the last case the player's setting overrules
  // everything else.
  const levels = [
    {},
    { pendingTurns: 3 },
    { pendingTurns: 4 },
    { pendingTurns: 8 },
    { pendingTurns: 9 },
    { fps: 30 },
    { fps: 0 },
    { hiddenTab: true },
    { deviceProfile: "reduced" },
    { deviceProfile: "reduced", hiddenTab: true, pendingTurns: 50, userAllowsAutoReduce: false },
  ] as const;
  expect(levels.map(renderQualityLevel).join(" ")).toBe(
    "normal normal reduced reduced minimal normal reduced minimal reduced normal",
  );
  vi.stubGlobal("navigator", { deviceMemory: 2, hardwareConcurrency: 8 });
  // Makes the next import evaluate the modules again, with the new navigator.
  vi.resetModules();
  expect((await import("./renderQuality")).renderQualityLevel()).toBe("reduced");
});

it("reports problems only after a minimum duration", async () => {
  const metrics = await import("./performanceMetrics");
  const { buildPerformanceReport, degradedSessionState } = await import("./performanceReport");
  metrics.recordSimulationMetrics({ pendingTurns: 6, tickExecutionDuration: 120 });
  metrics.recordSimulationMetrics({ tickExecutionDuration: 110 });
  // This call starts the clock: the backlog counts 5000 ms later, at 6000, and `durationMs` then
  // runs from 6000.
  expect(degradedSessionState(1000)).toEqual({ active: false, reasons: [], durationMs: 0 });
  expect(degradedSessionState(5999).active).toBe(false);
  expect(degradedSessionState(6000).reasons).toEqual(["high_backlog"]);
  expect(degradedSessionState(11_000)).toEqual({
    active: true,
    reasons: ["high_backlog", "tick_over_budget"],
    sinceMs: 6000,
    durationMs: 5000,
  });
  metrics.recordSimulationMetrics({ pendingTurns: 0, tickExecutionDuration: 10 });
  expect(degradedSessionState(12_000)).toEqual({ active: false, reasons: [], durationMs: 0 });

  expect(buildPerformanceReport()).toMatchObject({
    simulation: { tickExecutionAvgMs: 10, tickExecutionMaxMs: 120 },
    render: { frameP95Ms: undefined },
    payloads: undefined,
  });
  // The expected values fit the last 120 frames, 120 ms down to 1 ms: the median is 60 and 95% of
  // 120 is 114.
  for (let ms = 200; ms > 0; ms--) metrics.recordFrameMetrics({ frameTimeMs: ms });
  // The JSON has 12 characters, but é takes two bytes in UTF-8.
  metrics.recordPayloadMetrics({ lastStartMessageBytes: metrics.jsonByteLength({ name: "é" }) });
  expect(buildPerformanceReport()).toMatchObject({
    render: { frameTimeMs: 1, frameP50Ms: 60, frameP95Ms: 114, frameMaxMs: 120 },
    payloads: { lastStartMessageBytes: 13 },
  });
  metrics.resetPerformanceMetrics();
  expect(buildPerformanceReport().simulation.tickExecutionMaxMs).toBe(0);
});
