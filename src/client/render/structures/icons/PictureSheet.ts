/** A small picture, which is a part of a large canvas. */
export interface Picture {
  readonly sheet: HTMLCanvasElement;
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

/** The side of a sheet in pixels. */
const SHEET_SIZE = 1024;
/** Pixels between two pictures. Smoothing would otherwise mix them at their edges. */
const GAP = 2;

/**
 * Puts many pictures on few large canvases, row by row. Browsers draw thousands of pictures
 * from there twice as fast as from separate canvases.
 */
export class PictureSheet {
  private context: CanvasRenderingContext2D | null = null;
  private x = 0;
  private y = 0;
  private rowHeight = 0;

  /** `draw` is called with a context in which the new picture begins at (0, 0). */
  add(width: number, height: number, draw: (context: CanvasRenderingContext2D) => void): Picture {
    if (this.x + width > SHEET_SIZE) this.beginRow();
    if (!this.context || this.y + height > SHEET_SIZE) this.beginSheet();
    const { context, x, y } = this;
    if (!context) throw new Error("2d context not supported");
    context.save();
    context.translate(x, y);
    draw(context);
    context.restore();
    this.x += width + GAP;
    this.rowHeight = Math.max(this.rowHeight, height + GAP);
    return { sheet: context.canvas, x, y, width, height };
  }

  private beginRow(): void {
    this.x = 0;
    this.y += this.rowHeight;
    this.rowHeight = 0;
  }

  private beginSheet(): void {
    const sheet = document.createElement("canvas");
    sheet.width = SHEET_SIZE;
    sheet.height = SHEET_SIZE;
    this.context = sheet.getContext("2d");
    this.x = 0;
    this.y = 0;
    this.rowHeight = 0;
  }
}

/** Draws a picture centred on a point. */
export function drawPicture(
  context: CanvasRenderingContext2D,
  { sheet, x, y, width, height }: Picture,
  centerX: number,
  centerY: number,
  scale = 1,
): void {
  const drawnWidth = width * scale;
  const drawnHeight = height * scale;
  context.drawImage(
    sheet,
    x,
    y,
    width,
    height,
    centerX - drawnWidth / 2,
    centerY - drawnHeight / 2,
    drawnWidth,
    drawnHeight,
  );
}
