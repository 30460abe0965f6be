/*
 * Tests how unit sprites and effect sheets are loaded, recoloured and cached, without a browser.
 * Stubs replace the canvas, `Image` and `createImageBitmap`, and each image decodes to the same
 * five pixels. Three of these have the greys that are replaced by colours, the other two must stay
 * as they are. Whether a cache was used is seen from object identity: the same canvas means that
 * nothing was painted again.
 */
import { beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { TrainType, UnitType } from "../../../protocol/vocabulary";
import { Color } from "../../session/colors/Color";
import { PastelTheme } from "../../session/colors/PastelTheme";
import { AnimatedSpriteLoader } from "./effects/AnimatedSpriteLoader";
import { FxType } from "./effects/fxSprites";
import { LruCache } from "./LruCache";
import { type SpriteUnit, UnitSprites } from "./UnitSprites";

const theme = new PastelTheme();
const keys = [180, 70, 130].flatMap((grey) => [grey, grey, grey, 255]);
/**
 * One is off by one in a single channel, the other mixes two of the greys, so a match must compare
 * all three channels.
 */
const others = [181, 180, 180, 255, 180, 180, 70, 255];

/** Can only copy pixels. Every loaded image is one row of the pixels `keys` and `others`. */
class FakeCanvas {
  width = 0;
  height = 0;
  pixels = new Uint8ClampedArray();

  getContext() {
    return {
      drawImage: (source: { pixels: number[] }) => {
        this.pixels = Uint8ClampedArray.from(source.pixels);
      },
      // A copy, so that changes reach the canvas only through `putImageData`.
      getImageData: () => ({ data: this.pixels.slice() }),
      putImageData: ({ data }: ImageData) => {
        this.pixels = Uint8ClampedArray.from(data);
      },
    };
  }
}

let brokenFile: string | undefined;

beforeEach(() => {
  brokenFile = undefined;
  vi.stubGlobal("location", { origin: "http://localhost" });
  vi.stubGlobal("document", { createElement: () => new FakeCanvas() });
  vi.stubGlobal(
    "Image",
    class {
      src = "";
      async decode() {
        // Breaks images whose path contains `brokenFile`. Clearing it lets later tries succeed.
        if (brokenFile && this.src.includes(brokenFile)) throw new Error("broken");
      }
    },
  );
  vi.stubGlobal("createImageBitmap", async () => ({
    width: 5,
    height: 1,
    pixels: [...keys, ...others],
  }));
  // Vitest runs the returned function after each test.
  return () => vi.unstubAllGlobals();
});

function unit(
  type: UnitType,
  {
    owner = "ann",
    color = new Color(200, 100, 40),
    train = undefined as TrainType | undefined,
  } = {},
  isLoaded = false,
): SpriteUnit {
  return {
    type: () => type,
    trainType: () => train,
    isLoaded: () => isLoaded,
    // Each call makes a new object, so a cache that compared owners by identity would not find
    // them again.
    owner: () => ({
      id: () => owner,
      territoryColor: () => color,
      borderColor: () => new Color(1, 2, 3),
    }),
  };
}

const pixelsOf = (sprite: unknown) => Array.from((sprite as FakeCanvas).pixels);

it("paints the three greys of a unit in its owner's colours, and nothing else", async () => {
  const sprites = new UnitSprites(() => 10);
  const ship = unit(UnitType.Warship);
  expect(sprites.isSpriteLoaded(ship)).toBe(false);
  expect(() => sprites.getColoredSprite(ship, theme)).toThrow("Failed to load sprite for Warship");

  await sprites.loadAllSprites();
  expect(sprites.isSpriteLoaded(ship)).toBe(true);
  const { r, g, b } = theme.spawnHighlightColor();
  // 180 becomes the territory colour, 70 the border colour and 130 the highlight colour of the
  // theme.
  expect(pixelsOf(sprites.getColoredSprite(ship, theme))).toEqual([
    ...[200, 100, 40, 255],
    ...[1, 2, 3, 255],
    ...[r, g, b, 255],
    ...others,
  ]);
  const red = new Color(255, 0, 0);
  expect(pixelsOf(sprites.getColoredSprite(ship, theme, red, red)).slice(0, 8)).toEqual([
    ...[255, 0, 0, 255],
    ...[255, 0, 0, 255],
  ]);
});

it("recolours a sprite again only for another owner, cargo or colour, or when it is lost", async () => {
  let cacheSize = 512;
  const sprites = new UnitSprites(() => cacheSize);
  await sprites.loadAllSprites();
  const engine = unit(UnitType.Train, { train: TrainType.TailEngine });
  const first = sprites.getColoredSprite(engine, theme);
  const carriage = { train: TrainType.Carriage };
  // Two steps away in each channel, which is close enough to share the painted sprite. Red at 210
  // instead of 200 is not.
  const hardlyDifferent = { train: TrainType.TailEngine, color: new Color(202, 102, 38) };

  expect(sprites.getColoredSprite(unit(UnitType.Train, hardlyDifferent), theme)).toBe(first);
  expect(sprites.getColoredSprite(engine, theme, new Color(210, 100, 40))).not.toBe(first);
  expect(
    sprites.getColoredSprite(unit(UnitType.Train, { ...hardlyDifferent, owner: "bob" }), theme),
  ).not.toBe(first);
  // The same carriage with and without cargo needs two pictures.
  expect(sprites.getColoredSprite(unit(UnitType.Train, carriage, true), theme)).not.toBe(
    sprites.getColoredSprite(unit(UnitType.Train, carriage), theme),
  );

  sprites.recolor();
  const second = sprites.getColoredSprite(engine, theme);
  expect(second).not.toBe(first);
  // After a change of the cache size the sprite is painted anew.
  cacheSize = 256;
  expect(sprites.getColoredSprite(engine, theme)).not.toBe(second);
});

it("loads the other sprites when one fails, and that one when the connection is back", async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const error = vi.spyOn(console, "error").mockImplementation(() => {});
  brokenFile = "trainCarriage.png";
  const sprites = new UnitSprites(() => 10);
  const carriage = { train: TrainType.Carriage };
  const isLoaded = (isFull: boolean) =>
    sprites.isSpriteLoaded(unit(UnitType.Train, carriage, isFull));
  // Not awaited, as the waits between tries pass only when the test moves the fake clock.
  void sprites.loadAllSprites();
  // By now the tries at 0, 1, 3, 7 and 15 seconds have failed. The next, at 30, comes after the
  // repair.
  await vi.advanceTimersByTimeAsync(20_000);
  // The full carriage has its own image, which isn't broken.
  expect([isLoaded(false), isLoaded(true)]).toEqual([false, true]);
  brokenFile = undefined;
  await vi.advanceTimersByTimeAsync(20_000);
  expect(isLoaded(false)).toBe(true);

  brokenFile = "trainCarriage.png";
  void new UnitSprites(() => 10).loadAllSprites();
  // Passes all six waits, a minute in total, after which the error is logged.
  await vi.runAllTimersAsync();
  expect(error).toHaveBeenCalledWith("Failed to load sprite for Carriage:", expect.any(Error));
});

it("recolours the sheet of an effect once for each player", async () => {
  const loader = new AnimatedSpriteLoader(() => 10);
  const { owner } = unit(UnitType.Warship);
  expect(loader.createAnimatedSprite(FxType.SinkingShip)).toBeUndefined();
  await loader.loadAllAnimatedSpriteImages();

  const sheetDrawn = (player?: ReturnType<typeof owner>) => {
    const drawImage = vi.fn();
    const context = { drawImage } as unknown as CanvasRenderingContext2D;
    loader.createAnimatedSprite(FxType.SinkingShip, player, theme)!.draw(context, 0, 0);
    return drawImage.mock.calls[0][0];
  };
  const sheet = sheetDrawn(owner());
  expect(pixelsOf(sheet).slice(0, 4)).toEqual([200, 100, 40, 255]);
  expect(sheetDrawn(owner())).toBe(sheet);
  // Only the id differs, so the cache must tell players apart by it.
  expect(sheetDrawn({ ...owner(), id: () => "bob" })).not.toBe(sheet);
  // Without a player the greys stay, even with a theme.
  expect(pixelsOf(sheetDrawn()).slice(0, 4)).toEqual([180, 180, 180, 255]);
});

it("removes the cache entry that was used longest ago", () => {
  const cache = new LruCache<string, number>(2);
  cache.set("a", 1);
  cache.set("b", 2);
  // Reading "a" makes "b" the one used longest ago, so "c" replaces "b".
  cache.get("a");
  cache.set("c", 3);
  expect(["a", "b", "c"].filter((key) => cache.has(key))).toEqual(["a", "c"]);
});
