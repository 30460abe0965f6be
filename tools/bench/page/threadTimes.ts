import type { Page } from "playwright-core";
import { type Spread, spread } from "../../preview/spread";
import { TICK_MARK } from "./openPage";

/** In milliseconds. */
export interface ThreadTimes {
  /** What the page's own thread worked. Time that others took from it does not count. */
  frame: Spread;
  /** From the arrival of an update until all panels show it. */
  tick: Spread;
  longestTask: Task;
}

export interface Task {
  /** Until the page could do something else. */
  ms: number;
  workMs: number;
}

interface TraceEvent {
  readonly name: string;
  readonly pid: number;
  readonly tid: number;
  /** All in microseconds. */
  readonly ts: number;
  readonly dur?: number;
  readonly tdur?: number;
  readonly args: { readonly data?: { readonly message?: string } };
}

export async function watchThread(page: Page, work: () => Promise<void>): Promise<ThreadTimes> {
  const browser = page.context().browser();
  if (!browser) throw new Error("the page has no browser");
  await browser.startTracing(page, { categories: ["devtools.timeline", "toplevel"] });
  await work();
  const trace: { traceEvents: TraceEvent[] } = JSON.parse(String(await browser.stopTracing()));
  return readTrace(trace.traceEvents);
}

function readTrace(events: readonly TraceEvent[]): ThreadTimes {
  const thread = events.find(({ name }) => name === "FireAnimationFrame");
  if (!thread) throw new Error("the page has shown nothing");
  const mine = events.filter(({ pid, tid }) => pid === thread.pid && tid === thread.tid);
  const named = (wanted: string) => mine.filter(({ name }) => name === wanted);
  const marks = named("TimeStamp").filter(({ args }) => args.data?.message === TICK_MARK);
  // The worker also answers questions.
  const ticks = named("HandlePostMessage").filter(({ ts, dur = 0 }) =>
    marks.some((mark) => mark.ts >= ts && mark.ts <= ts + dur),
  );
  const work = (some: readonly TraceEvent[]) => spread(some.map(({ tdur = 0 }) => tdur / 1000));
  const tasks = named("ThreadControllerImpl::RunTask").map(({ dur = 0, tdur = 0 }) => ({
    ms: dur / 1000,
    workMs: tdur / 1000,
  }));
  return {
    frame: work(named("FireAnimationFrame")),
    tick: work(ticks),
    longestTask: tasks.reduce((one, other) => (one.ms >= other.ms ? one : other)),
  };
}

export function describeTask({ ms, workMs }: Task): string {
  return `${ms.toFixed(0)} ms, ${workMs.toFixed(0)} of them work`;
}
