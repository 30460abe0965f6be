/*
 * Pins down how the event bus chooses, orders and removes handlers, including changes in the
 * middle of an emission and handlers that throw. Each test has its own bus, and its handlers
 * record their calls for comparison.
 */
import { describe, expect, it } from "vitest";
import { EventBus } from "./EventBus";

class Moved {
  constructor(readonly by: number) {}
}
/**
 * Its events must not reach the handlers of `Moved`, because the bus looks up the event's exact
 * constructor.
 */
class Jumped extends Moved {}

describe("EventBus", () => {
  it("calls the handlers of the event's own class in order", () => {
    const bus = new EventBus();
    const calls: string[] = [];
    const first = () => calls.push("first");
    bus.on(Moved, first);
    bus.on(Moved, ({ by }) => calls.push(`second ${by}`));
    bus.on(Jumped, () => calls.push("jump"));
    bus.emit(new Moved(2));
    bus.emit(new Jumped(3));
    bus.off(Moved, first);
    bus.emit(new Moved(4));
    expect(calls).toEqual(["first", "second 2", "jump", "second 4"]);
  });

  it("allows handlers to be added and removed during an emission", () => {
    const bus = new EventBus();
    const calls: string[] = [];
    const late = () => calls.push("late");
    const leaving = () => {
      calls.push("leaving");
      bus.off(Moved, leaving);
      // `destroyed` would be next. Its place becomes null instead of being cut out, so it is
      // skipped and the handler after it keeps its turn.
      bus.off(Moved, destroyed);
      // Appended while the loop is running, so `late` is already called at the end of the first
      // emission.
      bus.on(Moved, late);
    };
    const destroyed = () => calls.push("destroyed");
    bus.on(Moved, leaving);
    bus.on(Moved, destroyed);
    bus.on(Moved, () => calls.push("staying"));
    bus.emit(new Moved(1));
    bus.emit(new Moved(1));
    expect(calls).toEqual(["leaving", "staying", "late", "staying", "late"]);
  });

  it("removes handlers when their signal is aborted, also during an emission", () => {
    const bus = new EventBus();
    const calls: string[] = [];
    const match = new AbortController();
    // Aborts while its own handler is running, which must also silence the later "never" handler
    // in the same emission.
    const end = () => match.abort();
    bus.on(Moved, () => calls.push("match"), match.signal);
    bus.on(Moved, end, match.signal);
    bus.on(Moved, () => calls.push("never"), match.signal);
    bus.on(Moved, () => calls.push("page"));
    bus.emit(new Moved(1));
    // The signal is already aborted, so nothing is registered.
    bus.on(Moved, () => calls.push("too late"), match.signal);
    bus.emit(new Moved(1));
    expect(calls).toEqual(["match", "page", "page"]);
  });

  it("passes a handler's error to the emitter and keeps working", () => {
    const bus = new EventBus();
    let calls = 0;
    const failing = () => {
      throw new Error("broken");
    };
    bus.on(Moved, failing);
    bus.on(Moved, () => calls++);
    expect(() => bus.emit(new Moved(1))).toThrow("broken");
    // Works as a normal removal only because the failed emission has lowered its count. The
    // counting handler then runs for the first time, which gives 1.
    bus.off(Moved, failing);
    bus.emit(new Moved(1));
    expect(calls).toBe(1);
  });
});
