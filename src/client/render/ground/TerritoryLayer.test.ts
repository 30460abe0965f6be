/*
 * Runs the layer on a small match and reads back the pixels it copies. All canvases created here
 * share one fake context, whose putImageData() writes to `shown` and counts in `copiedPixels`.
 * openMatch() hands out the land and returns the helpers: a change made in advance() reaches the
 * layer with a tick, and the canvas with the draws after it. Time is faked, and moves when draw()
 * or a test advances it.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { UnitType } from "../../../protocol/vocabulary";
import type { Unit } from "../../../simulation/model/Unit";
import type { Color } from "../../session/colors/Color";
import { AlternateViewEvent } from "../../session/events/inputEvents";
import { pageMatch } from "../testing/pageMatch";
import { TerritoryLayer } from "./TerritoryLayer";

/** The pixels on the canvas of the layer, one number for each tile. */
let shown = new Uint32Array();
let copiedPixels = 0;

class FakeImageData {
  readonly data: Uint8ClampedArray;

  constructor(
    readonly width: number,
    readonly height: number,
  ) {
    this.data = new Uint8ClampedArray(4 * width * height);
  }
}

const context = {
  drawImage() {},
  putImageData(
    image: FakeImageData,
    _x: 0,
    _y: 0,
    left: number,
    top: number,
    w: number,
    h: number,
  ) {
    const pixels = new Uint32Array(image.data.buffer);
    // A new array holds zeros, so tiles that have not been copied yet read as transparent.
    if (shown.length !== pixels.length) shown = new Uint32Array(pixels.length);
    // A copied block may reach beyond this map of 10 by 8 tiles. The cut keeps such pixels out of
    // the count and out of the next rows.
    for (let y = top; y < Math.min(top + h, image.height); y++) {
      for (let x = left; x < Math.min(left + w, image.width); x++) {
        shown[y * image.width + x] = pixels[y * image.width + x];
        copiedPixels++;
      }
    }
  },
} as unknown as CanvasRenderingContext2D;

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal("ImageData", FakeImageData);
  vi.stubGlobal("innerWidth", 1366);
  vi.stubGlobal("navigator", {});
  vi.stubGlobal("document", {
    visibilityState: "visible",
    createElement: () => ({ getContext: () => context }),
  });
  return () => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  };
});

/** Red owns the five columns on the left, and blue the next four. The last one has no owner. */
function openMatch() {
  const map = Array(8).fill("..........");
  const page = pageMatch({ map, players: { red: {}, blue: {} } }, "red");
  const { red, blue } = page.players;
  page.advance(() => {
    page.game.forEachTile((tile) => {
      const x = page.game.x(tile);
      if (x < 9) (x < 5 ? red : blue).conquer(tile);
    });
  });
  const layer = new TerritoryLayer(page.match);
  layer.init();
  /** Draws a frame, and returns how many pixels it copied to the canvas. */
  const draw = () => {
    copiedPixels = 0;
    // Longer than the 10 ms that the layer waits between refreshes, so each draw paints and
    // copies.
    vi.advanceTimersByTime(16);
    layer.renderLayer(context);
    return copiedPixels;
  };
  /** Ticks the layer, and draws enough frames to show all changes. */
  const show = () => {
    page.tickLayer(layer);
    // After the spawn phase, a frame of 16 ms paints 16/160 of the queue, rounded up. Even if all
    // 80 tiles wait, the queue is empty after 26 such frames.
    for (let i = 0; i < 100; i++) draw();
  };
  const view = page.match.game;
  const pixel = (x: number, y: number) => {
    const word = shown[view.ref(x, y)];
    // Red is in the lowest byte and alpha in the highest. The unsigned shift keeps an alpha of 255
    // from turning into -1.
    return [word & 255, (word >> 8) & 255, (word >> 16) & 255, word >>> 24];
  };
  return { ...page, layer, draw, show, pixel, view };
}

const rgba = ({ r, g, b }: Color, alpha: number) => [r, g, b, alpha];
const transparent = [0, 0, 0, 0];

it("paints changed tiles, and copies nothing while no tile changes", () => {
  const { game, players, view, layer, advance, tickLayer, draw, show, pixel } = openMatch();
  show();
  const [red, blue] = [view.player("red"), view.player("blue")];
  expect(pixel(1, 2)).toEqual(rgba(red.territoryColor(), 150));
  expect(pixel(4, 2)).toEqual(rgba(red.borderColor(view.ref(4, 2)), 255));
  expect(pixel(9, 2)).toEqual(transparent);
  expect(draw()).toBe(0);

  advance(() => players.blue.conquer(game.ref(4, 2)));
  tickLayer(layer);
  expect(draw()).toBeGreaterThan(0);
  // One frame must update the neighbours as well: (3, 2) has become a border of red, and (5, 2) is
  // no longer a border of blue.
  expect(pixel(4, 2)).toEqual(rgba(blue.borderColor(view.ref(4, 2)), 255));
  expect(pixel(3, 2)).toEqual(rgba(red.borderColor(view.ref(3, 2)), 255));
  expect(pixel(5, 2)).toEqual(rgba(blue.territoryColor(), 150));
  expect(draw()).toBe(0);
});

it("draws a dark rim inside the player's border, also after the border has moved", () => {
  const { game, players, view, layer, advance, tickLayer, draw, show, pixel } = openMatch();
  const rim = rgba(view.config().theme().focusedRimColor(), 170);
  const columnsWithRim = (row: number) =>
    Array.from({ length: 10 }, (_, x) => x).filter((x) => `${pixel(x, row)}` === `${rim}`);
  show();
  // The border of red is column 4, so the rim is column 3. The edge of the map does not count as a
  // border, so there is no second rim on the left.
  expect(columnsWithRim(2)).toEqual([3]);
  for (const conqueror of [players.blue, players.red]) {
    advance(() => conqueror.conquer(game.ref(4, 2)));
    tickLayer(layer);
    draw();
    expect(columnsWithRim(2)).toEqual([conqueror === players.blue ? 2 : 3]);
  }
});

it("keeps up with the match on a machine that draws few frames", () => {
  const { view, layer, tickLayer, draw, pixel } = openMatch();
  draw();
  tickLayer(layer);
  // With the 16 ms of the next draw, 216 ms have passed. The layer counts at most 160 of them,
  // which is its whole painting delay, so this one frame must empty the queue.
  vi.advanceTimersByTime(200);
  draw();
  for (let x = 0; x < 9; x++) {
    for (let y = 0; y < view.height(); y++) expect(pixel(x, y)).not.toEqual(transparent);
  }
});

it("marks the borders that a defense post protects, for as long as it stands", () => {
  const { game, players, view, advance, show, pixel } = openMatch();
  const border = view.ref(4, 2);
  let post!: Unit;
  advance(() => {
    post = players.red.buildUnit(UnitType.DefensePost, game.ref(1, 1));
  });
  show();
  expect(pixel(4, 2)).toEqual(rgba(view.player("red").borderColor(border, true), 255));
  advance(() => post.delete());
  show();
  expect(pixel(4, 2)).toEqual(rgba(view.player("red").borderColor(border), 255));
});

it("shows only borders in the alternate view, coloured by their owners' relations", () => {
  const { match, view, draw, show, pixel } = openMatch();
  show();
  match.eventBus.emit(new AlternateViewEvent(true));
  // There is no tick before this frame: the event alone must switch the picture.
  draw();
  const theme = view.config().theme();
  expect(pixel(4, 2)).toEqual(rgba(theme.selfColor(), 255));
  expect(pixel(5, 2)).toEqual(rgba(theme.neutralColor(), 255));
  expect(pixel(1, 2)).toEqual(transparent);
});

it("paints the land of an unknown player once the game view knows the player", () => {
  const { view, layer, draw, show, pixel } = openMatch();
  const unknown = vi.spyOn(view, "playerOrNull").mockReturnValue(null);
  // Paints while no owner can be found, so that the tiles are remembered for another try.
  layer.redraw();
  draw();
  expect(pixel(1, 2)).toEqual(transparent);
  unknown.mockRestore();
  // A tick tries up to 300 such tiles again. The players own 72 tiles here, so the single tick in
  // show() reaches all of them.
  show();
  expect(pixel(1, 2)).toEqual(rgba(view.player("red").territoryColor(), 150));
});
