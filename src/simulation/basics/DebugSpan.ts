import { logClock } from "./diagnostics";

const MAX_STORED_SPANS = 100;

export interface Span {
  name: string;
  timeStart: number;
  timeEnd: number;
  duration: number;
  data: Record<string, unknown>;
  children: Span[];
}

// Global, so that a developer can read and set them in the console of any thread.
declare global {
  var __DEBUG_SPAN_ENABLED__: boolean | undefined;
  var __DEBUG_SPANS__: Span[] | undefined;
}

const openSpans: Span[] = [];

/**
 * Measures how long nested sections of code take, and reports the times to the performance tools
 * of the browser or Node. It is disabled by default, and calls then cost almost nothing.
 */
export const DebugSpan = {
  isEnabled(): boolean {
    return globalThis.__DEBUG_SPAN_ENABLED__ === true;
  },

  enable(): void {
    globalThis.__DEBUG_SPAN_ENABLED__ = true;
  },

  disable(): void {
    globalThis.__DEBUG_SPAN_ENABLED__ = false;
  },

  start(name: string): void {
    if (!DebugSpan.isEnabled()) return;
    const span = {
      name,
      timeStart: logClock(),
      timeEnd: 0,
      duration: 0,
      data: {},
      children: [],
    };
    openSpans.at(-1)?.children.push(span);
    openSpans.push(span);
  },

  /** Ends the innermost open span. With a name, ends all open spans up to the one of that name. */
  end(name?: string): void {
    if (!DebugSpan.isEnabled()) return;
    if (openSpans.length === 0) {
      throw new Error(`DebugSpan.end(${name === undefined ? "" : `"${name}"`}): no open span`);
    }
    for (let span = openSpans.pop(); span; span = openSpans.pop()) {
      span.timeEnd = logClock();
      span.duration = span.timeEnd - span.timeStart;
      if (openSpans.length === 0) DebugSpan.storeSpan(span);
      if (name === undefined || span.name === name) return;
    }
  },

  wrap<T>(name: string, operation: () => T): T {
    if (!DebugSpan.isEnabled()) return operation();
    DebugSpan.start(name);
    try {
      return operation();
    } finally {
      DebugSpan.end(name);
    }
  },

  /** Updates a value of the outermost open span. If `onRoot` is false, of the innermost one. */
  set(key: string, update: (old: unknown) => unknown, onRoot = true): void {
    if (!DebugSpan.isEnabled()) return;
    const span = onRoot ? openSpans[0] : openSpans.at(-1);
    if (!span) throw new Error(`DebugSpan.set("${key}"): no open span`);
    span.data[key] = update(span.data[key]);
  },

  storeSpan(span: Span): void {
    if (!DebugSpan.isEnabled()) return;
    globalThis.__DEBUG_SPANS__ ??= [];
    const stored = globalThis.__DEBUG_SPANS__;
    stored.push(span);
    try {
      performance.measure(span.name, {
        start: span.timeStart,
        end: span.timeEnd,
        detail: measureDetail(span),
      });
    } catch (error) {
      console.error("DebugSpan.storeSpan: performance.measure failed", error);
      console.error("Span:", span);
    }
    while (stored.length > MAX_STORED_SPANS) stored.shift();
  },

  getLastSpan(name?: string): Span | undefined {
    if (!DebugSpan.isEnabled()) return undefined;
    const stored = globalThis.__DEBUG_SPANS__ ?? [];
    for (let i = stored.length - 1; i >= 0; i--) {
      if (name === undefined || stored[i].name === name) return stored[i];
    }
    return undefined;
  },
};

/** The durations of a span and all spans inside it, and their values whose keys start with "$". */
function measureDetail(root: Span) {
  const timings: Record<string, number> = { total: root.duration };
  const data: Record<string, unknown> = {};
  const collect = (span: Span) => {
    for (const [key, value] of Object.entries(span.data)) {
      if (key.startsWith("$")) data[key] = value;
    }
    for (const child of span.children) {
      timings[child.name] = child.duration;
      collect(child);
    }
  };
  collect(root);
  return { timings, data };
}
