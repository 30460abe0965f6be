/*
 * Tests the recording of nested time spans, their limits and their errors. Spans live in global
 * state, so each test starts with recording on and no stored spans.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { DebugSpan } from "./DebugSpan";

beforeEach(() => {
  globalThis.__DEBUG_SPANS__ = undefined;
  DebugSpan.enable();
});

afterEach(() => {
  vi.restoreAllMocks();
  DebugSpan.disable();
});

test("stores and measures an outermost span with all spans inside it", () => {
  const measure = vi.spyOn(performance, "measure");
  const result = DebugSpan.wrap("a", () => {
    DebugSpan.start("b");
    // Goes to the outermost span "a", although "b" is the innermost. The first update gets
    // undefined, hence 1.
    DebugSpan.set("$steps", (steps) => (typeof steps === "number" ? steps + 1 : 1));
    // Stored on "b". Its key lacks the "$", so the measure omits it.
    DebugSpan.set("note", () => "kept out of the measure", false);
    DebugSpan.end("b");
    return 5;
  });
  expect(result).toBe(5);
  const span = DebugSpan.getLastSpan("a");
  expect(span?.children.map((child) => child.name)).toEqual(["b"]);
  expect(measure).toHaveBeenCalledWith("a", {
    start: span?.timeStart,
    end: span?.timeEnd,
    detail: {
      timings: { total: span?.duration, b: span?.children[0].duration },
      data: { $steps: 1 },
    },
  });
});

test("ending a span also ends the open spans inside it", () => {
  for (const name of ["a", "b", "c"]) DebugSpan.start(name);
  // Closes "c", "b" and "a" in this order, but stores only "a", the outermost.
  DebugSpan.end("a");
  expect(DebugSpan.getLastSpan()?.name).toBe("a");
  expect(() => DebugSpan.end("a")).toThrow('DebugSpan.end("a"): no open span');
  expect(() => DebugSpan.set("x", () => 1)).toThrow('DebugSpan.set("x"): no open span');
});

test("keeps the last hundred spans, and records none while disabled", () => {
  // Makes 101 spans, so "span 0" is dropped.
  for (let i = 0; i <= 100; i++) DebugSpan.wrap(`span ${i}`, () => {});
  DebugSpan.disable();
  DebugSpan.wrap("off", () => {});
  expect(() => DebugSpan.end()).not.toThrow();
  // Read directly, because `getLastSpan` returns undefined while disabled.
  expect(globalThis.__DEBUG_SPANS__).toHaveLength(100);
  expect(globalThis.__DEBUG_SPANS__?.[0].name).toBe("span 1");
});
