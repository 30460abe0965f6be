/*
 * Runs the renderer with fake layers on stubbed page globals, to check that a failing layer leaves
 * the others intact, that slow layers tick less often, and that nothing runs after the end. Frames
 * and time move only by hand: `nextFrame` runs the callbacks waiting in `frames`, and fake timers
 * advance the clock. `beforeEach` installs the stubs that `openRenderer` needs.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { RedrawGraphicsEvent } from "../session/events/inputEvents";
import { GameRenderer } from "./GameRenderer";
import type { Layer } from "./Layer";
import type { TimingSink } from "./LayerProfiler";
import { pageMatch } from "./testing/pageMatch";

/** The callbacks of requested animation frames, by request id. */
let frames = new Map<number, () => void>();
let lastFrame = 0;

/**
 * Swaps the queue before running it, because each drawn frame requests the next one. A loop over
 * the live map would reach those new callbacks, too, and not end.
 */
function nextFrame(): void {
  const due = frames;
  frames = new Map();
  for (const draw of due.values()) draw();
}

beforeEach(() => {
  vi.useFakeTimers();
  frames = new Map();
  // `Map.set` returns the map, which is truthy, so the expression yields the new request id.
  vi.stubGlobal(
    "requestAnimationFrame",
    (draw: () => void) => frames.set(++lastFrame, draw) && lastFrame,
  );
  vi.stubGlobal("cancelAnimationFrame", (frame: number) => frames.delete(frame));
  const window = new EventTarget();
  // Bound, because the renderer calls the function without a receiver.
  vi.stubGlobal("addEventListener", window.addEventListener.bind(window));
  vi.stubGlobal("removeEventListener", window.removeEventListener.bind(window));
  vi.stubGlobal("innerWidth", 800);
  vi.stubGlobal("innerHeight", 600);
  vi.stubGlobal("navigator", {});
  vi.stubGlobal("document", {
    visibilityState: "visible",
    body: { append: vi.fn() },
    createElement: () => ({ style: {}, remove: vi.fn() }),
  });
  // Vitest runs the returned function after each test.
  return () => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  };
});

/** Keeps a stack of saved states, as a real canvas context does. */
class FakeContext {
  state = "screen";
  fillStyle = "";
  private readonly saved: string[] = [];

  save(): void {
    this.saved.push(this.state);
  }

  restore(): void {
    // Restoring with an empty stack changes nothing. The renderer relies on this when it restores
    // a fixed number of times after a failure.
    this.state = this.saved.pop() ?? this.state;
  }

  setTransform(): void {
    this.state = "world";
  }

  fillRect(): void {}
  beginPath(): void {}
}

const ignoreTimings: TimingSink = {
  updateFrameMetrics() {},
  updateRenderPerTickMetrics() {},
  updateTickLayerMetrics() {},
};

function openRenderer(layers: Record<string, Layer>) {
  const { match, end } = pageMatch({ map: ["...", "..."] }, "spectator" as never);
  const context = new FakeContext();
  // The canvas has no `isConnected`, so the renderer appends it to the stubbed body.
  const canvas = Object.assign(new EventTarget(), {
    getContext: () => context,
    remove: vi.fn(),
  }) as unknown as HTMLCanvasElement;
  const named = Object.entries(layers).map(([name, layer]) => ({ name, layer }));
  const renderer = new GameRenderer(match, canvas, named, ignoreTimings);
  renderer.initialize();
  return { renderer, match, end, context, canvas };
}

it("draws each layer in its own coordinates, even after a layer that fails", () => {
  const errors = vi.spyOn(console, "error").mockImplementation(() => {});
  const spaces: string[] = [];
  // Reads `context` only when a layer is drawn, by which time the declaration below has run.
  const noteSpace = () => void spaces.push(context.state);
  const world = { shouldTransform: () => true, renderLayer: noteSpace };
  const broken: Layer = {
    shouldTransform: () => true,
    renderLayer() {
      // Leaves an unmatched save and a changed state behind. The renderer has to undo both before
      // `units` is drawn.
      context.save();
      context.state = "changed";
      throw new Error("no target tile");
    },
    tick() {
      throw new Error("no construction time");
    },
  };
  const tick = vi.fn();
  const layers = {
    ground: world,
    broken,
    units: world,
    panel: { renderLayer: noteSpace, tick },
    ring: world,
  };
  const { context, renderer, match } = openRenderer(layers);
  const clear = vi.spyOn(match.game, "clearPendingUnitRenderRecords");
  nextFrame();
  nextFrame();
  // Two frames with four entries each, for ground, units, panel and ring. The broken layer throws
  // without noting anything.
  expect(spaces).toEqual([
    "world",
    "world",
    "screen",
    "world",
    "world",
    "world",
    "screen",
    "world",
  ]);
  expect(context.state).toBe("screen");
  renderer.tick();
  expect(tick).toHaveBeenCalledOnce();
  expect(clear).toHaveBeenCalledOnce();
  // The layer failed in both frames and in the tick, but a layer is reported only once.
  expect(errors).toHaveBeenCalledOnce();
});

it("ticks slow layers less often, above all while the match is behind, but always on a pause", () => {
  const slow = { tick: vi.fn(), getTickIntervalMs: () => 1000 };
  const fast = { tick: vi.fn() };
  const { renderer, match } = openRenderer({ slow, fast });
  const play = (seconds: number) => {
    slow.tick.mockClear();
    fast.tick.mockClear();
    for (let i = 0; i < seconds * 10; i++) {
      vi.advanceTimersByTime(100);
      renderer.tick();
    }
    return [slow.tick.mock.calls.length, fast.tick.mock.calls.length];
  };
  // Ticks come every 100 ms and the interval is 1000 ms, so the slow layer runs at 100, 1100 and
  // so on up to 11100 ms: 12 times in 120 ticks.
  expect(play(12)).toEqual([12, 120]);
  vi.spyOn(match.game, "pendingTurns").mockReturnValue(9);
  expect(play(12)).toEqual([2, 120]);

  vi.spyOn(match.game, "isPaused").mockReturnValue(true);
  renderer.tick();
  // The two calls from above plus one. No time has passed since the last tick, so only the
  // interval factor of 0 on a pause lets this one through.
  expect(slow.tick).toHaveBeenCalledTimes(3);
});

it("ticks layers once for all updates between two frames, and does nothing after the end", () => {
  const layer = { tick: vi.fn(), renderLayer: vi.fn(), redraw: vi.fn(), destroy: vi.fn() };
  const { renderer, match, end, canvas } = openRenderer({ layer });
  for (let i = 0; i < 3; i++) renderer.scheduleCoalescedRenderTick();
  nextFrame();
  expect(layer.tick).toHaveBeenCalledOnce();

  // Cancels the requested frame, so the next `nextFrame` draws nothing and the count stays at 1.
  canvas.dispatchEvent(new Event("contextlost"));
  nextFrame();
  expect(layer.renderLayer).toHaveBeenCalledOnce();
  canvas.dispatchEvent(new Event("contextrestored"));
  nextFrame();
  expect(layer.renderLayer).toHaveBeenCalledTimes(2);
  expect(layer.redraw).toHaveBeenCalledOnce();

  // This tick is still queued when the renderer is destroyed, and must do nothing when its frame
  // comes.
  renderer.scheduleCoalescedRenderTick();
  end();
  renderer.destroy();
  renderer.destroy();
  nextFrame();
  // The one redraw counted below came from the restored context. This event must not add another.
  match.eventBus.emit(new RedrawGraphicsEvent());
  expect(frames.size).toBe(0);
  expect(layer.destroy).toHaveBeenCalledOnce();
  expect(layer.tick).toHaveBeenCalledOnce();
  expect(layer.redraw).toHaveBeenCalledOnce();
});
