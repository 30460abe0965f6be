import { beforeEach, expect, it, vi } from "vitest";
import { RedrawGraphicsEvent } from "../session/events/inputEvents";
import { GameRenderer } from "./GameRenderer";
import type { Layer } from "./Layer";
import type { TimingSink } from "./LayerProfiler";
import { pageMatch } from "./testing/pageMatch";

/** Requested and not yet drawn. */
let frames = new Map<number, () => void>();
let lastFrame = 0;

function nextFrame(): void {
  const due = frames;
  frames = new Map();
  for (const draw of due.values()) draw();
}

beforeEach(() => {
  vi.useFakeTimers();
  frames = new Map();
  vi.stubGlobal(
    "requestAnimationFrame",
    (draw: () => void) => frames.set(++lastFrame, draw) && lastFrame,
  );
  vi.stubGlobal("cancelAnimationFrame", (frame: number) => frames.delete(frame));
  const window = new EventTarget();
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
  return () => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  };
});

/** Keeps the stack of saved states, and notes what happened in which. */
class FakeContext {
  state = "screen";
  fillStyle = "";
  private readonly saved: string[] = [];

  save(): void {
    this.saved.push(this.state);
  }

  restore(): void {
    this.state = this.saved.pop() ?? this.state;
  }

  setTransform(): void {
    this.state = "world";
  }

  fillRect(): void {}
  beginPath(): void {}
}

const nobody: TimingSink = {
  updateFrameMetrics() {},
  updateRenderPerTickMetrics() {},
  updateTickLayerMetrics() {},
};

function openRenderer(layers: Record<string, Layer>) {
  const { match, end } = pageMatch({ map: ["...", "..."] }, "nobody" as never);
  const context = new FakeContext();
  const canvas = Object.assign(new EventTarget(), {
    getContext: () => context,
    remove: vi.fn(),
  }) as unknown as HTMLCanvasElement;
  const named = Object.entries(layers).map(([name, layer]) => ({ name, layer }));
  const renderer = new GameRenderer(match, canvas, named, nobody);
  renderer.initialize();
  return { renderer, match, end, context, canvas };
}

it("draws layers in their space, also after one that fails and leaves a mess", () => {
  const errors = vi.spyOn(console, "error").mockImplementation(() => {});
  const spaces: string[] = [];
  const look = () => void spaces.push(context.state);
  const world = { shouldTransform: () => true, renderLayer: look };
  const broken: Layer = {
    shouldTransform: () => true,
    renderLayer() {
      context.save();
      context.state = "mess";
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
    panel: { renderLayer: look, tick },
    ring: world,
  };
  const { context, renderer, match } = openRenderer(layers);
  const clear = vi.spyOn(match.game, "clearPendingUnitRenderRecords");
  nextFrame();
  nextFrame();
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
  expect(errors).toHaveBeenCalledOnce();
});

it("ticks slow layers less often, the more so while the match is behind, but not as it pauses", () => {
  const slow = { tick: vi.fn(), getTickIntervalMs: () => 1000 };
  const eager = { tick: vi.fn() };
  const { renderer, match } = openRenderer({ slow, eager });
  const play = (seconds: number) => {
    slow.tick.mockClear();
    eager.tick.mockClear();
    for (let i = 0; i < seconds * 10; i++) {
      vi.advanceTimersByTime(100);
      renderer.tick();
    }
    return [slow.tick.mock.calls.length, eager.tick.mock.calls.length];
  };
  expect(play(12)).toEqual([12, 120]);
  vi.spyOn(match.game, "pendingTurns").mockReturnValue(9);
  expect(play(12)).toEqual([2, 120]);

  vi.spyOn(match.game, "isPaused").mockReturnValue(true);
  renderer.tick();
  expect(slow.tick).toHaveBeenCalledTimes(3);
});

it("sums up updates between two frames, and lets nothing happen after the end", () => {
  const layer = { tick: vi.fn(), renderLayer: vi.fn(), redraw: vi.fn(), destroy: vi.fn() };
  const { renderer, match, end, canvas } = openRenderer({ layer });
  for (let i = 0; i < 3; i++) renderer.scheduleCoalescedRenderTick();
  nextFrame();
  expect(layer.tick).toHaveBeenCalledOnce();

  canvas.dispatchEvent(new Event("contextlost"));
  nextFrame();
  expect(layer.renderLayer).toHaveBeenCalledOnce();
  canvas.dispatchEvent(new Event("contextrestored"));
  nextFrame();
  expect(layer.renderLayer).toHaveBeenCalledTimes(2);
  expect(layer.redraw).toHaveBeenCalledOnce();

  renderer.scheduleCoalescedRenderTick();
  end();
  renderer.destroy();
  renderer.destroy();
  nextFrame();
  match.eventBus.emit(new RedrawGraphicsEvent());
  expect(frames.size).toBe(0);
  expect(layer.destroy).toHaveBeenCalledOnce();
  expect(layer.tick).toHaveBeenCalledOnce();
  expect(layer.redraw).toHaveBeenCalledOnce();
});
