/*
 * Measures how much main-thread time a page spends while some work runs. The browser records a
 * trace during the work, and the events of the page's main thread are then reduced to CPU times
 * per animation frame, CPU times per update of the match, and the longest task. Updates are
 * recognised by the marks that the script from `openPage` leaves in the trace, so the page has to
 * come from there. The trace counts in microseconds, and all results are in milliseconds.
 */
import type { Page } from "playwright-core";
import { type Spread, spread } from "../../preview/spread";
import { TICK_MARK } from "./openPage";

/** In milliseconds. */
export interface ThreadTimes {
  /** CPU time of the main thread. */
  frame: Spread;
  /** CPU time from the arrival of an update until all panels show it. */
  tick: Spread;
  /**
   * Chosen by `ms` and not by `cpuMs`, so it can be a task that mostly waited.
   */
  longestTask: Task;
}

export interface Task {
  /** Duration, including the time in which other programs ran. */
  ms: number;
  /**
   * The part of `ms` in which the thread itself was running. A large gap between the two means
   * that the task was held up and not that it had much to compute.
   */
  cpuMs: number;
}

interface TraceEvent {
  readonly name: string;
  readonly pid: number;
  readonly tid: number;
  /** In microseconds, like `dur` and `tdur`. */
  readonly ts: number;
  /**
   * Missing in events that only mark a moment. The readers below count a missing duration as 0.
   */
  readonly dur?: number;
  readonly tdur?: number;
  readonly args: { readonly data?: { readonly message?: string } };
}

/**
 * The trace covers only what happens during `work`, so anything that should not count, such as
 * loading, has to be finished before the call. At least one animation frame must fire in that
 * time, or `readTrace` throws.
 */
export async function watchThread(page: Page, work: () => Promise<void>): Promise<ThreadTimes> {
  const browser = page.context().browser();
  // Playwright gives no browser for a persistent context, and tracing is a function of the
  // browser.
  if (!browser) throw new Error("the page has no browser");
  await browser.startTracing(page, { categories: ["devtools.timeline", "toplevel"] });
  await work();
  const trace: { traceEvents: TraceEvent[] } = JSON.parse(String(await browser.stopTracing()));
  return readTrace(trace.traceEvents);
}

function readTrace(events: readonly TraceEvent[]): ThreadTimes {
  // Animation frames fire on the page's main thread, so the first one tells which thread to read.
  const thread = events.find(({ name }) => name === "FireAnimationFrame");
  if (!thread) throw new Error("the page has shown nothing");
  // The trace mixes events of several processes and threads. A thread is only identified by both
  // numbers together.
  const mine = events.filter(({ pid, tid }) => pid === thread.pid && tid === thread.tid);
  const named = (wanted: string) => mine.filter(({ name }) => name === wanted);
  // The console's time stamps share one event name, so the message has to pick out those of the
  // match.
  const marks = named("TimeStamp").filter(({ args }) => args.data?.message === TICK_MARK);
  // The worker's other messages answer queries.
  const ticks = named("HandlePostMessage").filter(({ ts, dur = 0 }) =>
    marks.some((mark) => mark.ts >= ts && mark.ts <= ts + dur),
  );
  // Uses CPU time, so that pauses caused by other programs do not count: a `tdur` of 2500 becomes
  // 2.5 ms.
  const work = (some: readonly TraceEvent[]) => spread(some.map(({ tdur = 0 }) => tdur / 1000));
  const tasks = named("ThreadControllerImpl::RunTask").map(({ dur = 0, tdur = 0 }) => ({
    ms: dur / 1000,
    cpuMs: tdur / 1000,
  }));
  // Of two equally long tasks the earlier one stays. The `reduce` has no starting value, so it
  // needs at least one task in the trace.
  return {
    frame: work(named("FireAnimationFrame")),
    tick: work(ticks),
    longestTask: tasks.reduce((one, other) => (one.ms >= other.ms ? one : other)),
  };
}

/**
 * For example, 52.4 ms with 31.6 ms of CPU time gives "52 ms, 32 ms of them CPU time".
 */
export function describeTask({ ms, cpuMs }: Task): string {
  return `${ms.toFixed(0)} ms, ${cpuMs.toFixed(0)} ms of them CPU time`;
}
