/*
 * Drives a real camera through a real event bus, with a stub map and canvas, and checks where
 * places end up on the screen. Every test starts with the whole map centered at 90% of the largest
 * scale that fits. Glides and flights run on intervals, so the tests advance fake timers instead
 * of waiting.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { EventBus } from "../../foundation/EventBus";
import { PanEvent, ZoomEvent } from "../events/inputEvents";
import { GoToPositionEvent } from "../events/screenEvents";
import type { GameView } from "../view/GameView";
import { TransformHandler } from "./TransformHandler";

const MAP = { width: 1000, height: 500 };
/**
 * The canvas doesn't start at the page's corner, so a conversion that forgot left or top would
 * fail.
 */
const RECT = { left: 20, top: 10, width: 800, height: 600 } as DOMRect;

let rect: DOMRect;
let bus: EventBus;
let camera: TransformHandler;
let ending: AbortController;

beforeEach(() => {
  vi.useFakeTimers();
  rect = RECT;
  bus = new EventBus();
  ending = new AbortController();
  const game = { width: () => MAP.width, height: () => MAP.height } as GameView;
  // Reads the variable at each call, so a test can resize the canvas by assigning a new rect.
  const canvas = { getBoundingClientRect: () => rect } as HTMLCanvasElement;
  camera = new TransformHandler(game, bus, canvas, ending.signal);
  camera.centerAll(0.9);
});

afterEach(() => {
  // Aborting clears a running glide or flight, which has to happen while the fake timers that
  // started it are still installed.
  ending.abort();
  vi.useRealTimers();
});

test("the whole map is centered, and coordinates are converted in both directions", () => {
  // The width is the tighter fit: min(800 / 1000, 600 / 500) * 0.9 = 0.72.
  expect(camera.scale).toBeCloseTo(0.72);
  const middle = camera.worldToScreenCoordinates({ x: 500, y: 250 });
  expect(middle.x).toBeCloseTo(RECT.left + 400);
  expect(middle.y).toBeCloseTo(RECT.top + 300);
  const { x, y } = camera.worldToScreenCoordinates({ x: 123.5, y: 77.5 });
  // Cells are rounded down to whole tiles. Starting from half a tile keeps small floating-point
  // errors away from a tile's edge.
  expect(camera.screenToWorldCoordinates(x, y)).toEqual({ x: 123, y: 77 });
});

test("a phone still shows the same place after it is turned", () => {
  camera.lookAt({ x: 700, y: 100 }, 3);
  rect = { ...RECT, width: RECT.height, height: RECT.width };
  camera.updateCanvasBoundingRect();
  const { screenX, screenY } = camera.screenCenter();
  // The center is computed from whole tiles, so it can be slightly off.
  expect(Math.abs(screenX - 700) + Math.abs(screenY - 100)).toBeLessThanOrEqual(2);
});

test("zooming keeps the tile under the pointer and stays within its limits", () => {
  const pointer = camera.worldToScreenCoordinates({ x: 300, y: 200 });
  bus.emit(new ZoomEvent(pointer.x, pointer.y, -300));
  // The divisor is 1 - 300 / 600 = 0.5, and 0.72 / 0.5 = 1.44.
  expect(camera.scale).toBeCloseTo(1.44);
  const after = camera.worldToScreenCoordinates({ x: 300, y: 200 });
  expect(after.x).toBeCloseTo(pointer.x);
  expect(after.y).toBeCloseTo(pointer.y);
  // This delta makes the divisor 0, which the camera raises to 0.01. The resulting scale of 144 is
  // then cut to 20.
  bus.emit(new ZoomEvent(400, 300, -600));
  expect(camera.scale).toBe(20);
  // Each step divides the scale by about 1.17, so some 30 steps get from 20 to 0.2 and the rest
  // push against the limit.
  for (let i = 0; i < 50; i++) bus.emit(new ZoomEvent(400, 300, 100));
  expect(camera.scale).toBe(0.2);
});

test("the map can be moved until its edge is in the middle of the screen", () => {
  for (let i = 0; i < 100; i++) bus.emit(new PanEvent(100, 0));
  expect(Math.abs(camera.screenCenter().screenX)).toBeLessThanOrEqual(1);
});

test("a glide reaches its target, and stops when the player moves the map", () => {
  bus.emit(new GoToPositionEvent(800, 100));
  vi.advanceTimersByTime(5000);
  const { screenX, screenY } = camera.screenCenter();
  expect(Math.abs(screenX - 800) + Math.abs(screenY - 100)).toBeLessThan(2);
  bus.emit(new GoToPositionEvent(100, 100));
  // A pan by nothing leaves the map in place but still ends the glide.
  bus.emit(new PanEvent(0, 0));
  const stopped = camera.screenCenter();
  vi.advanceTimersByTime(1000);
  expect(camera.screenCenter()).toEqual(stopped);
});

test("a flight ends at its place and scale, and does not affect later zooming", () => {
  bus.emit(new PanEvent(150, 90));
  camera.flyTo({ x: 800, y: 100 }, 4);
  vi.advanceTimersByTime(1000);
  expect(camera.scale).toBeCloseTo(4);
  const { screenX, screenY } = camera.screenCenter();
  expect(Math.abs(screenX - 800) + Math.abs(screenY - 100)).toBeLessThan(2);
  // Halves the scale from 4 to 2. A flight interval that was still running would set it back to 4.
  bus.emit(new ZoomEvent(400, 300, 600));
  vi.advanceTimersByTime(1000);
  expect(camera.scale).toBeCloseTo(2);
});
