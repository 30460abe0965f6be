/*
 * Checks that tiles which turn into water during a stepwise repaint have the right colour in the
 * picture that is shown in the end. The fakes replace image data and canvases with plain arrays,
 * so that pixels can be read back. The test changes the match with page.advance(), then ticks and
 * renders the layer by hand.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { pageMatch } from "../testing/pageMatch";
import { packPixel } from "./MapCanvas";
import { TerrainLayer } from "./TerrainLayer";
import { paintTerrain } from "./TerrainPicture";

class FakeImageData {
  readonly data: Uint8ClampedArray;
  readonly width: number;

  /**
   * Takes either a width and a height or pixels and a width, like the constructor of the browser.
   */
  constructor(pixels: Uint8ClampedArray | number, size: number) {
    this.data = typeof pixels === "number" ? new Uint8ClampedArray(4 * pixels * size) : pixels;
    this.width = typeof pixels === "number" ? pixels : size;
  }
}

/** Keeps the pixels that were copied to it, one number for each. */
class FakeCanvas {
  readonly words: number[] = [];
  /** The last picture that was drawn on it. */
  picture: FakeCanvas | null = null;

  getContext() {
    const nothing = () => {};
    return {
      ...{ canvas: this, save: nothing, restore: nothing, beginPath: nothing, rect: nothing },
      ...{ clip: nothing, stroke: nothing, clearRect: nothing },
      // Leaves `words` as they are, so shading drawn over the terrain does not affect the compared
      // pixels.
      drawImage: (picture: FakeCanvas) => {
        this.picture = picture;
      },
      putImageData: ({ data, width }: FakeImageData, ...[, , x, y, w, h]: number[]) => {
        const words = new Uint32Array(data.buffer);
        for (let row = y; row < y + h; row++) {
          // Cut at the right edge of the image: a block of 64 columns is wider than this map of 8,
          // and would run on into the next rows.
          for (let at = row * width + x; at < row * width + Math.min(x + w, width); at++) {
            if (at < words.length) this.words[at] = words[at];
          }
        }
      },
    } as unknown as CanvasRenderingContext2D;
  }
}

beforeEach(() => {
  vi.stubGlobal("ImageData", FakeImageData);
  vi.stubGlobal("document", { createElement: () => new FakeCanvas() });
  return () => vi.unstubAllGlobals();
});

it("shows land that turns into water while the map is repainted", async () => {
  // The map is copied in blocks of 64 rows. In each block, one tile turns into water.
  const height = 40 * 64;
  const map = Array(height).fill("r...~~~~");
  const page = pageMatch({ map, players: { red: {} }, config: { waterNukes: true } }, "red");
  const { game: view, transformHandler } = page.match;
  const screen = new FakeCanvas();
  page.advance();
  const picture = await paintTerrain(view, view.config().theme());
  const layer = new TerrainLayer(view, transformHandler, picture);

  layer.redraw();
  // Each round changes a tile in another block and then draws one frame, so that changes can meet
  // the repaint at different stages.
  for (let row = 0; row < height; row += 64) {
    page.advance(() => page.game.queueWaterConversion(page.game.ref(3, row)));
    page.tickLayer(layer);
    layer.renderLayer(screen.getContext());
  }
  const theme = view.config().theme();
  const expected = Array.from({ length: height * 8 }, (_, tile) =>
    packPixel(theme.terrainColor(view, tile), 255),
  );
  expect(view.isWater(view.ref(3, 0))).toBe(true);
  expect(screen.picture?.words).toEqual(expected);
});
