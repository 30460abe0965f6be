/*
 * Records painting as a map from "x,y" to a colour or picture name, so that tests can compare the
 * result with plain objects. One object serves as both the canvas and its context. Once the
 * document is stubbed, canvases that a layer creates are of this kind too, and their pixels can be
 * copied to the screen on which the layer is rendered.
 */
import { vi } from "vitest";
import type { MatchContext } from "../../session/MatchContext";
import type { Layer } from "../Layer";

/** Replaces a canvas. Each pixel holds its colour, or the name of a picture whose corner it is. */
export class PixelCanvas {
  width = 0;
  height = 0;
  fillStyle = "";
  private readonly pixels = new Map<string, string>();
  private offset = { x: 0, y: 0 };

  /**
   * The cast hides that only the members of this class exist, so a layer that calls another
   * context method fails in the test.
   */
  getContext(): CanvasRenderingContext2D {
    return this as unknown as CanvasRenderingContext2D;
  }

  get canvas(): this {
    return this;
  }

  /** The colours and names of all painted pixels, by "x,y". */
  painted(): Record<string, string> {
    return Object.fromEntries(this.pixels);
  }

  clearRect(x: number, y: number, width: number, height: number): void {
    this.visit(x, y, width, height, (place) => this.pixels.delete(place));
  }

  fillRect(x: number, y: number, width: number, height: number): void {
    this.visit(x, y, width, height, (place) => this.pixels.set(place, this.fillStyle));
  }

  drawImage(picture: PixelCanvas | { name: string }, x: number, y: number): void {
    const left = x + this.offset.x;
    const top = y + this.offset.y;
    if ("name" in picture) {
      this.pixels.set(`${left},${top}`, picture.name);
      return;
    }
    // Only painted pixels are copied, so empty places of the picture leave what is below them.
    // Their keys already include the picture's own offset.
    for (const [place, color] of picture.pixels) {
      const [px, py] = place.split(",").map(Number);
      this.pixels.set(`${px + left},${py + top}`, color);
    }
  }

  translate(x: number, y: number): void {
    this.offset = { x: this.offset.x + x, y: this.offset.y + y };
  }

  /**
   * These do nothing, so a translation stays in force after restore and later ones add to it.
   */
  save(): void {}
  restore(): void {}

  private visit(
    left: number,
    top: number,
    width: number,
    height: number,
    act: (place: string) => void,
  ): void {
    for (let y = top; y < top + height; y++) {
      // With an offset of 10,10, a rectangle at 1,2 that is 2 wide and 1 high visits "11,12" and
      // "12,12".
      for (let x = left; x < left + width; x++) act(`${x + this.offset.x},${y + this.offset.y}`);
    }
  }
}

export function stubCanvases(): void {
  vi.stubGlobal("document", { visibilityState: "visible", createElement: () => new PixelCanvas() });
}

/** The colours and names that a layer draws, by "x,y" of the tile. */
export function paintedBy(layer: Layer, { game }: MatchContext): Record<string, string> {
  const screen = new PixelCanvas();
  // Layers draw with the origin in the middle of the map. This shift turns their coordinates back
  // into those of tiles: on a map 10 wide, -5 becomes 0.
  screen.translate(game.width() / 2, game.height() / 2);
  layer.renderLayer?.(screen.getContext());
  return screen.painted();
}
