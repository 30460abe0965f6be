import { clamp } from "../../../simulation/basics/numbers";
import { Cell } from "../../../simulation/board/Cell";
import type { EventBus } from "../../foundation/EventBus";
import { CenterCameraEvent, PanEvent, ZoomEvent } from "../events/inputEvents";
import { GoToPlayerEvent, GoToPositionEvent, GoToUnitEvent } from "../events/screenEvents";
import type { GameView } from "../view/GameView";
import type { PlayerView } from "../view/PlayerView";

const MIN_SCALE = 0.2;
const MAX_SCALE = 20;
const ZOOM_DIVISOR = 600;

const GLIDE_STEP_MS = 16;
/** The share of the distance that remains after one second. */
const GLIDE_BASE = 0.03;
const GLIDE_MAX_STEP = 15;
const GLIDE_ARRIVAL = 2;
const FLIGHT_MS = 900;

/**
 * The camera. Converts coordinates of the map, in tiles, to coordinates of the page, in pixels,
 * and back.
 *
 * Offsets are in tiles from the middle of the map. The formulas add half the size of the map, not
 * of the canvas.
 */
export class TransformHandler {
  /** Pixels for each tile. */
  scale = 1.8;
  private offsetX = -350;
  private offsetY = -200;
  private canvasRect: DOMRect;
  private changed = false;
  private target: Cell | null = null;
  private glideTimer: ReturnType<typeof setInterval> | undefined;
  private lastGlideStep: number | null = null;

  constructor(
    private readonly game: GameView,
    eventBus: EventBus,
    private readonly canvas: HTMLCanvasElement,
    signal: AbortSignal,
  ) {
    this.canvasRect = canvas.getBoundingClientRect();
    eventBus.on(ZoomEvent, this.zoom, signal);
    eventBus.on(PanEvent, this.pan, signal);
    eventBus.on(GoToPlayerEvent, this.goToPlayer, signal);
    eventBus.on(GoToPositionEvent, this.goToPosition, signal);
    eventBus.on(GoToUnitEvent, this.goToUnit, signal);
    eventBus.on(CenterCameraEvent, this.centerCamera, signal);
    signal.addEventListener("abort", () => this.stopGlide());
  }

  // The canvas.

  boundingRect(): DOMRect {
    return this.canvasRect;
  }

  width(): number {
    return this.canvasRect.width;
  }

  /** Keeps the same place in the middle of the screen, for example when a phone is turned. */
  updateCanvasBoundingRect(): void {
    const { width, height } = this.canvasRect;
    this.canvasRect = this.canvas.getBoundingClientRect();
    this.offsetX += (width - this.canvasRect.width) / 2 / this.scale;
    this.offsetY += (height - this.canvasRect.height) / 2 / this.scale;
    this.changed = true;
  }

  // Whether the camera has moved since the last frame.

  hasChanged(): boolean {
    return this.changed;
  }

  resetChanged(): void {
    this.changed = false;
  }

  // Conversion between the map and the page.

  /** Lets a layer draw in tile coordinates, with (0, 0) in the middle of the map. */
  handleTransform(context: CanvasRenderingContext2D): void {
    context.imageSmoothingEnabled = false;
    context.setTransform(
      this.scale,
      0,
      0,
      this.scale,
      this.halfWidth - this.offsetX * this.scale,
      this.halfHeight - this.offsetY * this.scale,
    );
  }

  worldToScreenCoordinates({ x, y }: { x: number; y: number }): { x: number; y: number } {
    const { halfWidth, halfHeight, scale } = this;
    return {
      x: (x - halfWidth - this.offsetX) * scale + halfWidth + this.canvasRect.left,
      y: (y - halfHeight - this.offsetY) * scale + halfHeight + this.canvasRect.top,
    };
  }

  screenToWorldCoordinates(x: number, y: number): Cell {
    return this.cellAt(x - this.canvasRect.left, y - this.canvasRect.top);
  }

  /** The tiles in the upper left and in the lower right corner of the screen. */
  screenBoundingRect(): [topLeft: Cell, bottomRight: Cell] {
    return [this.cellAt(0, 0), this.cellAt(this.canvasRect.width, this.canvasRect.height)];
  }

  isOnScreen({ x, y }: { x: number; y: number }): boolean {
    const [topLeft, bottomRight] = this.screenBoundingRect();
    return x > topLeft.x && x < bottomRight.x && y > topLeft.y && y < bottomRight.y;
  }

  screenCenter(): { screenX: number; screenY: number } {
    const [topLeft, bottomRight] = this.screenBoundingRect();
    return {
      screenX: topLeft.x + Math.floor((bottomRight.x - topLeft.x) / 2),
      screenY: topLeft.y + Math.floor((bottomRight.y - topLeft.y) / 2),
    };
  }

  private cellAt(canvasX: number, canvasY: number): Cell {
    const { halfWidth, halfHeight, scale } = this;
    return new Cell(
      Math.floor((canvasX - halfWidth) / scale + this.offsetX + halfWidth),
      Math.floor((canvasY - halfHeight) / scale + this.offsetY + halfHeight),
    );
  }

  private get halfWidth(): number {
    return this.game.width() / 2;
  }

  private get halfHeight(): number {
    return this.game.height() / 2;
  }

  // Immediate movement.

  override(offsetX = 0, offsetY = 0, scale = 1): void {
    this.stopGlide();
    this.offsetX = offsetX;
    this.offsetY = offsetY;
    this.scale = scale;
    this.changed = true;
  }

  /** Shows the whole map. `fraction` is the part of the screen that the map may fill. */
  centerAll(fraction = 1): void {
    const { width, height } = this.canvasRect;
    const mapWidth = this.game.width();
    const mapHeight = this.game.height();
    const scale = Math.min(width / mapWidth, height / mapHeight) * fraction;
    this.override((mapWidth - width) / 2 / scale, (mapHeight - height) / 2 / scale, scale);
  }

  /** Puts a place in the middle of the screen. */
  lookAt(place: { x: number; y: number }, scale: number): void {
    this.stopGlide();
    this.focus(place, scale);
  }

  private focus({ x, y }: { x: number; y: number }, scale: number): void {
    const { width, height } = this.canvasRect;
    const { halfWidth, halfHeight } = this;
    this.offsetX = x - halfWidth + (halfWidth - width / 2) / scale;
    this.offsetY = y - halfHeight + (halfHeight - height / 2) / scale;
    this.scale = scale;
    this.changed = true;
  }

  private readonly zoom = ({ x, y, delta }: ZoomEvent): void => {
    this.stopGlide();
    this.updateCanvasBoundingRect();
    const before = this.scale;
    // A large negative delta would make the divisor negative.
    const divisor = Math.max(1 + delta / ZOOM_DIVISOR, MIN_SCALE / MAX_SCALE);
    this.scale = clamp(before / divisor, MIN_SCALE, MAX_SCALE);
    // The tile under the pointer stays under the pointer.
    const fromMiddleX = x - this.canvasRect.left - this.halfWidth;
    const fromMiddleY = y - this.canvasRect.top - this.halfHeight;
    this.offsetX += fromMiddleX / before - fromMiddleX / this.scale;
    this.offsetY += fromMiddleY / before - fromMiddleY / this.scale;
    this.keepMapInView();
  };

  private readonly pan = ({ deltaX, deltaY }: PanEvent): void => {
    this.stopGlide();
    this.offsetX -= deltaX / this.scale;
    this.offsetY -= deltaY / this.scale;
    this.keepMapInView();
  };

  /** The middle of the screen never leaves the map. */
  private keepMapInView(): void {
    const within = (offset: number, mapSize: number, canvasSize: number) => {
      const middle = (mapSize - canvasSize) / (2 * this.scale);
      return clamp(offset, middle - mapSize / 2, middle + mapSize / 2);
    };
    this.offsetX = within(this.offsetX, this.game.width(), this.canvasRect.width);
    this.offsetY = within(this.offsetY, this.game.height(), this.canvasRect.height);
    this.changed = true;
  }

  // Smooth movement.

  readonly centerCamera = (): void => {
    this.glideToPlayer(this.game.myPlayer());
  };

  private readonly goToPlayer = ({ player }: GoToPlayerEvent): void => {
    this.glideToPlayer(player);
  };

  private readonly goToPosition = ({ x, y }: GoToPositionEvent): void => {
    this.glideTo(new Cell(x, y));
  };

  private readonly goToUnit = ({ unit }: GoToUnitEvent): void => {
    this.glideTo(this.game.cell(unit.lastTile()));
  };

  private glideToPlayer(player: PlayerView | null): void {
    const place = player?.nameLocation();
    this.stopGlide();
    if (place) this.glideTo(new Cell(place.x, place.y));
  }

  private glideTo(target: Cell): void {
    this.stopGlide();
    this.target = target;
    this.glideTimer = setInterval(this.glide, GLIDE_STEP_MS);
  }

  private stopGlide(): void {
    clearInterval(this.glideTimer);
    this.target = null;
  }

  /** Smoothly moves a place to the middle of the screen, and zooms to the given scale. */
  flyTo(place: { x: number; y: number }, scale: number): void {
    this.stopGlide();
    const from = this.scale;
    const { screenX, screenY } = this.screenCenter();
    const start = performance.now();
    this.glideTimer = setInterval(() => {
      const progress = Math.min(1, (performance.now() - start) / FLIGHT_MS);
      const eased = progress * progress * (3 - 2 * progress);
      const now = from * (scale / from) ** eased;
      // Compensates for the changing scale, so that the place moves evenly on the screen.
      const remaining = ((1 - eased) * from) / now;
      const x = place.x + (screenX - place.x) * remaining;
      const y = place.y + (screenY - place.y) * remaining;
      this.focus({ x, y }, now);
      if (progress === 1) this.stopGlide();
    }, GLIDE_STEP_MS);
  }

  private readonly glide = (): void => {
    if (!this.target) throw new Error("null target");
    const { screenX, screenY } = this.screenCenter();
    const remainingX = this.target.x - screenX;
    const remainingY = this.target.y - screenY;
    if (Math.abs(remainingX) + Math.abs(remainingY) < GLIDE_ARRIVAL) {
      this.stopGlide();
      return;
    }
    const now = performance.now();
    const elapsedMs = this.lastGlideStep === null ? GLIDE_STEP_MS : now - this.lastGlideStep;
    this.lastGlideStep = now;
    const share = 1 - GLIDE_BASE ** (elapsedMs / 1000);
    this.offsetX += clamp(remainingX * share, -GLIDE_MAX_STEP, GLIDE_MAX_STEP);
    this.offsetY += clamp(remainingY * share, -GLIDE_MAX_STEP, GLIDE_MAX_STEP);
    this.changed = true;
  };
}
