import type { Page } from "playwright-core";
import { TICK_MARK } from "./measure";
import { type Spread, spread } from "./spread";

/** What the page's own thread worked, in milliseconds. Time that others took from it does not count. */
export interface ThreadTimes {
  frame: Spread;
  /** From the arrival of an update until all panels show it. */
  tick: Spread;
  task: Spread;
}

interface TraceEvent {
  readonly name: string;
  readonly pid: number;
  readonly tid: number;
  /** All in microseconds. */
  readonly ts: number;
  readonly dur?: number;
  readonly tdur?: number;
}

export async function watchThread(page: Page, work: () => Promise<void>): Promise<ThreadTimes> {
  const browser = page.context().browser();
  if (!browser) throw new Error("the page has no browser");
  const categories = ["devtools.timeline", "toplevel", "blink.user_timing"];
  await browser.startTracing(page, { categories });
  await work();
  const trace: { traceEvents: TraceEvent[] } = JSON.parse(String(await browser.stopTracing()));
  const marks = trace.traceEvents.filter(({ name }) => name === TICK_MARK);
  const frames = trace.traceEvents.filter(({ name }) => name === "FireAnimationFrame");
  const thread = frames[0]?.tid;
  const mine = trace.traceEvents.filter(({ tid }) => tid === thread);
  const named = (wanted: string) => mine.filter(({ name }) => name === wanted);
  // The worker also answers questions.
  const ticks = named("HandlePostMessage").filter(({ ts, dur = 0 }) =>
    marks.some((mark) => mark.ts >= ts && mark.ts <= ts + dur),
  );
  const times = (events: readonly TraceEvent[]) =>
    spread(events.map(({ tdur = 0 }) => tdur / 1000));
  return {
    frame: times(frames),
    tick: times(ticks),
    task: times(named("ThreadControllerImpl::RunTask")),
  };
}
