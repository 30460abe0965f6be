/*
 * Draws a grid with labels over the map, in screen pixels, while either the grid switch or the
 * alternate view is on. The lines and labels go to a canvas of their own, which each frame copies
 * to the screen. That canvas is drawn again only when the screen size or the camera has changed,
 * which a text key detects. `init` has to run first, as both switches arrive as events.
 */
import { clamp } from "../../../simulation/basics/numbers";
import { AlternateViewEvent, ToggleCoordinateGridEvent } from "../../session/events/inputEvents";
import type { MatchContext } from "../../session/MatchContext";
import type { Layer } from "../Layer";
import { computeGridDimensions, type GridDimensions, rowLabel } from "./gridDimensions";

const LINE_COLOR = "rgba(255, 255, 255, 0.35)";
const LINE_WIDTH = 1.25;
const LABEL_COLOR = "rgba(20, 20, 20, 0.9)";
/** The outline that keeps labels readable on dark parts of the map. */
const HALO_COLOR = "rgba(255, 255, 255, 0.4)";
const HALO_WIDTH = 3;
const LABEL_INSET = 8;

/** Divides the map into labelled squares, so that players can name places such as B7. */
export class CoordinateGridLayer implements Layer {
  private readonly dimensions: GridDimensions;
  private picture = document.createElement("canvas");
  private isVisible = false;
  private alternateView = false;
  /** The canvas size and the camera position for which the picture was drawn. */
  private cacheKey = "";

  constructor(private readonly match: MatchContext) {
    // Computed once, so the grid relies on a map whose size stays the same.
    this.dimensions = computeGridDimensions(match.game.width(), match.game.height());
  }

  init(): void {
    const { eventBus, signal } = this.match;
    eventBus.on(ToggleCoordinateGridEvent, this.onToggle, signal);
    eventBus.on(AlternateViewEvent, this.onAlternateView, signal);
  }

  private readonly onToggle = ({ enabled }: ToggleCoordinateGridEvent): void => {
    this.isVisible = enabled;
  };

  private readonly onAlternateView = ({ alternateView }: AlternateViewEvent): void => {
    this.alternateView = alternateView;
  };

  redraw(): void {
    this.picture = document.createElement("canvas");
    // No real key is empty, so the next visible frame has to draw the new canvas.
    this.cacheKey = "";
  }

  renderLayer(context: CanvasRenderingContext2D): void {
    // The two switches are independent: leaving the alternate view does not hide a grid that was
    // switched on.
    if (!this.isVisible && !this.alternateView) return;
    this.updatePicture(context.canvas);
    context.drawImage(this.picture, 0, 0);
  }

  private updatePicture({ width, height }: HTMLCanvasElement): void {
    const { game, transformHandler } = this.match;
    const topLeft = transformHandler.worldToScreenCoordinates({ x: 0, y: 0 });
    const bottomRight = transformHandler.worldToScreenCoordinates({
      x: game.width(),
      y: game.height(),
    });
    // Rounding lets tiny camera movements, mostly below a hundredth of a pixel, reuse the picture.
    // Anything else that changes the look of the grid would have to join this key.
    const cacheKey = [
      width,
      height,
      transformHandler.scale.toFixed(4),
      topLeft.x.toFixed(2),
      topLeft.y.toFixed(2),
      bottomRight.x.toFixed(2),
      bottomRight.y.toFixed(2),
    ].join("|");
    if (cacheKey === this.cacheKey) return;
    this.cacheKey = cacheKey;
    // Setting the size also clears the canvas.
    this.picture.width = width;
    this.picture.height = height;
    const context = this.picture.getContext("2d");
    if (!context) return;
    this.drawLines(context, topLeft, bottomRight);
    this.drawLabels(context, topLeft);
  }

  private drawLines(context: CanvasRenderingContext2D, topLeft: Point, bottomRight: Point): void {
    const { cellSize, fullCols, fullRows } = this.dimensions;
    const { width, height } = context.canvas;
    const step = cellSize * this.match.transformHandler.scale;
    // All lines form one path with a single stroke, so the translucent colour does not get denser
    // where they cross.
    context.beginPath();
    // The last index is included, because three full columns need four lines.
    for (let column = 0; column <= fullCols; column++) {
      const x = topLeft.x + column * step;
      // Skips lines outside the canvas. The spare pixel keeps a line whose centre is just outside
      // but whose width reaches in.
      if (x < -1 || x > width + 1) continue;
      context.moveTo(x, topLeft.y);
      context.lineTo(x, bottomRight.y);
    }
    for (let row = 0; row <= fullRows; row++) {
      const y = topLeft.y + row * step;
      if (y < -1 || y > height + 1) continue;
      context.moveTo(topLeft.x, y);
      context.lineTo(bottomRight.x, y);
    }
    context.strokeStyle = LINE_COLOR;
    context.lineWidth = LINE_WIDTH;
    context.stroke();
  }

  private drawLabels(context: CanvasRenderingContext2D, topLeft: Point): void {
    const { cellSize, rows, cols, lastRowHeight, lastColWidth } = this.dimensions;
    const { width, height } = context.canvas;
    const { scale } = this.match.transformHandler;
    // Tests the middle of a square, with 8 pixels to spare: on a canvas 800 wide, middles from -8
    // to 808 count. A square that is mostly off the screen loses its label.
    const isNear = (middle: number, size: number) =>
      middle >= -LABEL_INSET && middle <= size + LABEL_INSET;
    // The text grows more slowly than the map: 10 pixels at scale 1, 12.4 at scale 3, and no more
    // than 16 from scale 6 on.
    context.font = `${clamp(10 + (scale - 1) * 1.2, 9, 16)}px monospace`;
    context.textAlign = "left";
    context.textBaseline = "top";
    context.fillStyle = LABEL_COLOR;
    context.strokeStyle = HALO_COLOR;
    context.lineWidth = HALO_WIDTH;
    // Round joins keep the outline from forming spikes at sharp corners of the letters.
    context.lineJoin = "round";
    for (let row = 0; row < rows; row++) {
      const y = topLeft.y + row * cellSize * scale;
      // The last row and column can be smaller than the rest, so their middles need their own
      // size.
      const rowHeight = row === rows - 1 ? lastRowHeight : cellSize;
      if (!isNear(y + (rowHeight * scale) / 2, height)) continue;
      for (let column = 0; column < cols; column++) {
        const x = topLeft.x + column * cellSize * scale;
        const columnWidth = column === cols - 1 ? lastColWidth : cellSize;
        if (!isNear(x + (columnWidth * scale) / 2, width)) continue;
        // Columns are counted from 0 but named from 1, so index 6 gives a label that ends in 7.
        const label = `${rowLabel(row)}${column + 1}`;
        // The outline comes first; drawn after the fill, it would cover part of the letters.
        context.strokeText(label, x + LABEL_INSET, y + LABEL_INSET);
        context.fillText(label, x + LABEL_INSET, y + LABEL_INSET);
      }
    }
  }
}

interface Point {
  readonly x: number;
  readonly y: number;
}
