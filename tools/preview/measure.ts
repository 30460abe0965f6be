import { LayerProfiler } from "../../src/client/render/LayerProfiler";
import { PanEvent } from "../../src/client/session/events/inputEvents";
import { type LayerCost, LayerCosts } from "./LayerCosts";
import type { MatchPreview } from "./MatchPreview";
import { type Spread, spread } from "./spread";

/** In milliseconds. */
export interface Costs {
  /** The script's own time: what the canvas does in its calls is left out. */
  frame: Spread;
  tick: Spread;
  /** What the canvas does in its calls, for each frame. */
  canvas: Spread;
  /** Copied from image buffers to canvases, for each frame. */
  pixels: Spread;
  copies: Spread;
}

export interface Measurement {
  costs: Costs;
  /** By the names of the layers. */
  layers: Record<string, LayerCost>;
  /** Over 50 ms. */
  longTasks: number;
}

/** A panel within a panel waits for the outer one. */
const PROMISE_DEPTH = 40;

/** The time and the pixels that canvases took since the start. */
const canvasWork = { ms: 0, pixels: 0, copies: 0 };
let isWatched = false;

/** Counts in every call of every 2D context. */
function watchCanvases(): void {
  if (isWatched) return;
  isWatched = true;
  const { prototype } = CanvasRenderingContext2D;
  for (const [name, { value }] of Object.entries(Object.getOwnPropertyDescriptors(prototype))) {
    if (typeof value !== "function" || name === "constructor") continue;
    const counted = function (this: CanvasRenderingContext2D, ...args: unknown[]) {
      if (name === "putImageData") countCopy(this, args);
      const start = performance.now();
      try {
        return value.apply(this, args);
      } finally {
        canvasWork.ms += performance.now() - start;
      }
    };
    Object.defineProperty(prototype, name, { value: counted });
  }
}

function countCopy({ canvas }: CanvasRenderingContext2D, args: unknown[]): void {
  const [image, dx, dy, x = 0, y = 0, width, height] = args;
  if (!(image instanceof ImageData)) return;
  const across = clip(Number(dx) + Number(x), Number(width ?? image.width), canvas.width);
  const down = clip(Number(dy) + Number(y), Number(height ?? image.height), canvas.height);
  canvasWork.pixels += across * down;
  canvasWork.copies++;
}

function clip(start: number, length: number, end: number): number {
  return Math.max(0, Math.min(start + length, end) - Math.max(0, start));
}

/** Watches the match for some seconds, which goes on meanwhile unless it is `still`. */
export async function measure(
  match: MatchPreview,
  seconds: number,
  { still = false, moving = false },
): Promise<Measurement> {
  watchCanvases();
  const frames: number[] = [];
  const canvas: number[] = [];
  const pixels: number[] = [];
  const copies: number[] = [];
  const ticks: number[] = [];
  let longTasks = 0;

  const apply = match.apply;
  match.apply = (update) => {
    void ownTime(() => apply.call(match, update)).then((ms) => ticks.push(ms));
  };
  const request = window.requestAnimationFrame;
  let before = { ...canvasWork };
  window.requestAnimationFrame = (draw) =>
    request((time) => {
      before = { ...canvasWork };
      void ownTime(() => draw(time)).then((ms) => frames.push(ms));
      canvas.push(canvasWork.ms - before.ms);
      pixels.push(canvasWork.pixels - before.pixels);
      copies.push(canvasWork.copies - before.copies);
    });
  const observer = new PerformanceObserver((list) => {
    longTasks += list.getEntries().length;
  });
  observer.observe({ type: "longtask" });
  const hand = moving ? setInterval(() => shake(match), 8) : undefined;

  const layers = new LayerCosts();
  const overlay = document.querySelector("performance-overlay");
  if (!overlay) throw new Error("nobody listens to the renderer");
  Object.assign(overlay, {
    updateFrameMetrics: layers.updateFrameMetrics.bind(layers),
    updateRenderPerTickMetrics: layers.updateRenderPerTickMetrics,
    updateTickLayerMetrics: layers.updateTickLayerMetrics.bind(layers),
  });
  LayerProfiler.setEnabled(true);
  if (!still) match.play();
  await new Promise((resolve) => setTimeout(resolve, seconds * 1000));
  match.pause();
  LayerProfiler.setEnabled(false);
  clearInterval(hand);
  observer.disconnect();
  window.requestAnimationFrame = request;
  match.apply = apply;
  return {
    costs: {
      frame: spread(frames),
      tick: spread(ticks),
      canvas: spread(canvas),
      pixels: spread(pixels),
      copies: spread(copies),
    },
    layers: layers.costs,
    longTasks,
  };
}

/** There and back again, so that the same land is seen throughout. */
function shake({ eventBus }: MatchPreview): void {
  const step = Math.floor(performance.now() / 1000) % 2 === 0 ? 3 : -3;
  eventBus.emit(new PanEvent(step, step));
}

/** With the panels, which draw themselves right after the task that changed them. */
async function ownTime(work: () => void): Promise<number> {
  const inCanvas = canvasWork.ms;
  const start = performance.now();
  work();
  for (let i = 0; i < PROMISE_DEPTH; i++) await null;
  return performance.now() - start - (canvasWork.ms - inCanvas);
}
