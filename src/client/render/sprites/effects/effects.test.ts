/*
 * Plays effects against a fake canvas and checks which frames appear, where, when and how opaque.
 * `play` calls `renderTick` in fixed steps until it returns false, and the fake `drawImage`
 * records each frame with the current time. The sprites come from a fake loader that uses the real
 * frame tables, so the expected numbers follow from `fxSpriteDefinitions`.
 */
import { expect, it, vi } from "vitest";
import { drawnMap } from "../../../../simulation/testing/drawnMaps";
import { AnimatedSprite } from "./AnimatedSprite";
import type { AnimatedSpriteLoader } from "./AnimatedSpriteLoader";
import { createConquestFx } from "./createConquestFx";
import { FadeFx, fadeCurve } from "./FadeFx";
import type { Fx } from "./Fx";
import { FxType, fxSpriteDefinitions } from "./fxSprites";
import { createNukeFx } from "./nukeFx";
import { ShipSinkFx } from "./ShipSinkFx";
import { SpriteFx } from "./SpriteFx";

/** Creates sprites whose frames are 10 pixels wide. */
const loader = {
  createAnimatedSprite(type: FxType) {
    const { frameCount, frameDuration, looping, originX, originY } = fxSpriteDefinitions[type];
    // The width lets `play` turn a source position into a frame number: 30 / 10 is frame 3.
    const sheet = { width: frameCount * 10, height: 10 } as ImageBitmap;
    return new AnimatedSprite(sheet, frameCount, frameDuration, looping, originX, originY);
  },
} as AnimatedSpriteLoader;

/** Plays an effect to its end and lists the frames shown, with their places and times. */
function play(fx: Fx, step: number, firstStep = step) {
  const shown: { time: number; frame: number; x: number; y: number; alpha: number }[] = [];
  let time = firstStep;
  const context = {
    globalAlpha: 1,
    save() {},
    restore() {},
    drawImage(_: unknown, sourceX: number, ...[, , , x, y]: number[]) {
      shown.push({ time, frame: sourceX / 10, x, y, alpha: context.globalAlpha });
    },
  };
  const isAlive = (elapsed: number) =>
    fx.renderTick(elapsed, context as unknown as CanvasRenderingContext2D);
  // The first step may differ, to start at time 0 or to imitate a long pause. `end` is the time of
  // the tick that returned false.
  if (isAlive(firstStep)) {
    do time += step;
    while (isAlive(step) && time < 60_000);
  }
  return { shown, end: time };
}

it("shows every frame of an explosion once", () => {
  const { shown, end } = play(new SpriteFx(loader, 50, 40, FxType.MiniExplosion), 70, 0);
  expect(shown.map(({ frame }) => frame)).toEqual([0, 1, 2, 3]);
  // The origin of this sprite is pixel 6, 6, so 50, 40 becomes 44, 34.
  expect(shown[0]).toMatchObject({ x: 44, y: 34 });
  expect(end).toBe(280);
});

it.each([
  ["a looping fire after the default duration", FxType.MiniFire, undefined, 1000, 3],
  ["a looping fire after the given duration", FxType.MiniFire, 650, 650, 0],
  ["an explosion after the given duration", FxType.MiniExplosion, 2000, 2000, 3],
])("ends %s", (_, type, duration, expectedEnd, lastFrame) => {
  const { shown, end } = play(new SpriteFx(loader, 0, 0, type, duration), 10);
  // At 990 ms the fire is in its tenth frame of 100 ms, and 9 modulo 6 is 3. At 640 ms it has just
  // begun again. The explosion has played after 280 ms and holds frame 3.
  expect(end).toBe(expectedEnd);
  expect(shown.at(-1)?.frame).toBe(lastFrame);
});

it("skips no frame when the page is slow", () => {
  const { shown } = play(new SpriteFx(loader, 0, 0, FxType.Conquest, 5000), 10, 500);
  // 500 ms cover five frames of 90 ms, but each draw moves on by one at most.
  expect(shown.slice(0, 5).map(({ frame }) => frame)).toEqual([1, 2, 3, 4, 5]);
});

it("ends an effect at once if its sprite is not loaded", () => {
  const error = vi.spyOn(console, "error").mockImplementation(() => {});
  const empty = { createAnimatedSprite: () => undefined } as unknown as AnimatedSpriteLoader;
  expect(play(new SpriteFx(empty, 0, 0, FxType.Nuke), 10)).toEqual({ shown: [], end: 10 });
  expect(error).toHaveBeenCalledWith("Could not load animated sprite", "Nuke");
});

it("fades in and out", () => {
  expect([0, 0.15, 0.3, 0.5, 0.7, 0.85, 1].map((t) => fadeCurve(t))).toEqual(
    [0, 0.25, 1, 1, 1, 0.75, 0].map((alpha) => expect.closeTo(alpha)),
  );
});

it("shows the explosions of a ship only inside the map", () => {
  const corner = play(
    new ShipSinkFx(loader, 0, 10, drawnMap("~".repeat(20), ...Array(12).fill("~".repeat(20)))),
    10,
  );
  // Adding 9 undoes the origin of the sprite. The third explosion would be at x = -6, outside the
  // map.
  const places = corner.shown.map(({ x, y }) => `${x + 9},${y + 9}`);
  expect([...new Set(places)]).toEqual(["0,10", "4,4"]);
  // The second explosion starts at 80 and counts that tick's 10 ms at once, so it ends at 350.
  expect(corner.end).toBe(80 + 280 - 10);
});

it("leaves fires on land only", () => {
  const blastOn = (ground: string) =>
    createNukeFx(loader, 100, 100, 160, drawnMap(...Array(200).fill(ground.repeat(200))));
  expect(blastOn("~")).toHaveLength(2);
  const [, , ...fires] = blastOn(".");
  // Radius 160 gives 160 / 25 = 6.4 and 160 / 28 = 5.7, and twice 160 / 70 = 2.3, all rounded
  // down.
  expect(fires).toHaveLength(6 + 5 + 2 + 2);

  const { shown, end } = play(fires[0], 100);
  expect(end).toBe(6000);
  // Debris lies less than 80 tiles away, and rounding down adds less than 1.5.
  expect(Math.hypot(shown[0].x + 3 - 100, shown[0].y + 11 - 100)).toBeLessThan(82);
});

it("marks a conquest at the name of the conquered player", () => {
  const conquer = (place?: { x: number; y: number }) =>
    createConquestFx(
      loader,
      { conqueredId: "ann" },
      { player: () => ({ nameLocation: () => place }) },
    );
  expect(conquer()).toBeUndefined();
  const conquest = conquer({ x: 30, y: 40 });
  expect(conquest).toBeInstanceOf(FadeFx);
  const { shown, end } = play(conquest!, 10);
  expect(end).toBe(2500);
  expect(shown.at(-1)).toMatchObject({ frame: 9, x: 20, y: 24 });
  // 1000 of 2500 ms is 0.4, between the end of the fade in at 0.1 and the start of the fade out at
  // 0.6.
  expect(shown.find(({ time }) => time === 1000)?.alpha).toBe(1);
});
