import { LayerProfiler } from "../../src/client/render/LayerProfiler";
import { PanEvent } from "../../src/client/session/events/inputEvents";
import { type LayerCost, LayerCosts } from "./LayerCosts";
import type { MatchPreview } from "./MatchPreview";
import { type Spread, spread } from "./spread";

/** In milliseconds. */
export interface Costs {
  /** Time in scripts, without canvas calls. */
  frame: Spread;
  tick: Spread;
  /** Time in canvas calls for each frame. */
  canvas: Spread;
  /** Not a time: how many pixels are copied from image buffers to canvases for each frame. */
  pixels: Spread;
  copies: Spread;
}

export interface Measurement {
  costs: Costs;
  /** By the name of the layer. */
  layers: Record<string, LayerCost>;
  /** The number of tasks that took more than 50 ms. */
  longTasks: number;
}

/**
 * Panels draw in promises, and inner panels wait for outer ones. This many steps are enough.
 */
const PROMISE_DEPTH = 40;

/** The total work of all canvases since the start. */
const canvasWork = { ms: 0, pixels: 0, copies: 0 };
let isWatched = false;

/** Measures every method of 2D contexts. */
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

/** Measures the match for some seconds. The match runs meanwhile unless it is `still`. */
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
  const cameraTimer = moving ? setInterval(() => moveCamera(match), 8) : undefined;

  const layers = new LayerCosts();
  const overlay = document.querySelector("performance-overlay");
  if (!overlay) throw new Error("the page has no performance overlay");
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
  clearInterval(cameraTimer);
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

/** Moves back and forth, so that the same land is always visible. */
function moveCamera({ eventBus }: MatchPreview): void {
  const step = Math.floor(performance.now() / 1000) % 2 === 0 ? 3 : -3;
  eventBus.emit(new PanEvent(step, step));
}

/** Includes the panels, which draw right after the task that changed them. */
async function ownTime(work: () => void): Promise<number> {
  const inCanvas = canvasWork.ms;
  const start = performance.now();
  work();
  for (let i = 0; i < PROMISE_DEPTH; i++) await null;
  return performance.now() - start - (canvasWork.ms - inCanvas);
}
