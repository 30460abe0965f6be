/*
 * Paints explosions of five sizes, mostly from lists of puffs that `puffRing` lays out and
 * `drawPuffs` renders, with `sparks` as single pixels on top. The first frames are written out one
 * by one, while the longer effects derive an `age` for the rest and compute size, position, colour
 * and dissolving from it. Nothing is kept between frames. Thresholds on `age` switch whole frames
 * at once, so a change of a sheet's frame count also moves the moments when colours change.
 */
import type { PixelCanvas } from "../kit/PixelCanvas";
import {
  blaze,
  drawPuffs,
  ember,
  fire,
  type Puff,
  type Ramp,
  randomAt,
  smoke,
  soot,
} from "./Puffs";
import type { Sheet } from "./Sheet";

/** Places copies of a puff on a circle. `flatness` below 1 makes it an ellipse. */
function puffRing(
  count: number,
  centre: { x: number; y: number },
  distance: number,
  ball: Omit<Puff, "x" | "y">,
  turn = 0,
  flatness = 1,
): Puff[] {
  return Array.from({ length: count }, (_, index) => {
    // `turn` is a share of the gap between two puffs, not of the circle. With 9 puffs and a turn
    // of 0.5, the first one is at 20 degrees instead of 0.
    const angle = ((index + turn) / count) * Math.PI * 2;
    // The distance varies per puff so that the ring looks uneven. The frame isn't an argument
    // here, so rings with the same count pass the same values in each frame and differ only by
    // what the caller changes.
    const reach = distance * (0.86 + randomAt(index, count) * 0.28);
    return {
      ...ball,
      x: centre.x + Math.cos(angle) * reach,
      y: centre.y + Math.sin(angle) * reach * flatness,
      radius: ball.radius * (0.72 + randomAt(count, index + 9) * 0.5),
    };
  });
}

function sparks(
  canvas: PixelCanvas,
  centre: { x: number; y: number },
  distance: number,
  ramp: Ramp,
): void {
  for (let index = 0; index < 8; index++) {
    // The offset of 0.3 puts the first spark at 13.5 degrees, so that none lies exactly on an
    // axis.
    const angle = ((index + 0.3) / 8) * Math.PI * 2;
    // Odd sparks stay at three quarters of the distance, which gives two loose circles.
    const reach = distance * (index % 2 ? 0.75 : 1);
    // The remainder keeps the index inside the ramp, whatever its length.
    const colour = ramp[(index * 2 + 1) % ramp.length];
    canvas.set(
      Math.round(centre.x + Math.cos(angle) * reach),
      Math.round(centre.y + Math.sin(angle) * reach),
      colour,
    );
  }
}

const white = ["#ffffff"];

export const miniExplosion: Sheet = {
  width: 13,
  height: 12,
  frames: 4,
  paint(canvas, frame) {
    const centre = { x: 6, y: 6 };
    if (frame === 0) {
      drawPuffs(canvas, [{ ...centre, radius: 1.6, ramp: white }]);
      for (const reach of [-3, -2, 2, 3]) {
        canvas.set(6 + reach, 6, "#fff3b0");
        canvas.set(6, 6 + reach, "#fff3b0");
      }
    }
    if (frame === 1) drawPuffs(canvas, [{ ...centre, radius: 4.2, ramp: fire, glows: true }]);
    if (frame === 2) {
      drawPuffs(canvas, puffRing(6, centre, 3, { radius: 1.8, ramp: ember, glows: true }));
      sparks(canvas, centre, 5, fire);
    }
    if (frame === 3) sparks(canvas, centre, 5.4, ember);
  },
};

export const unitExplosion: Sheet = {
  width: 19,
  height: 19,
  frames: 4,
  paint(canvas, frame) {
    const centre = { x: 9, y: 9 };
    if (frame === 0) drawPuffs(canvas, [{ ...centre, radius: 5.4, ramp: blaze, glows: true }]);
    if (frame === 1) {
      // The ring comes first, because the hotter ball in the middle must cover its inner part.
      drawPuffs(canvas, puffRing(8, centre, 4.2, { radius: 3.6, ramp: fire, glows: true }));
      drawPuffs(canvas, [{ ...centre, radius: 4.5, ramp: blaze, glows: true }]);
    }
    if (frame === 2)
      drawPuffs(canvas, puffRing(10, centre, 6.2, { radius: 2.5, ramp: fire, glows: true }));
    if (frame === 3) {
      drawPuffs(
        canvas,
        puffRing(9, centre, 7.2, { radius: 1.6, ramp: ember, dissolved: 0.2 }, 0.5),
      );
      sparks(canvas, centre, 8.6, fire);
    }
  },
};

/** The building explodes, burns, and leaves smoke that dissolves. */
export const buildingExplosion: Sheet = {
  width: 17,
  height: 15,
  frames: 10,
  paint(canvas, frame) {
    const centre = { x: 8, y: 9 };
    if (frame === 0) drawPuffs(canvas, [{ ...centre, radius: 3.4, ramp: blaze, glows: true }]);
    if (frame === 1) drawPuffs(canvas, [{ ...centre, radius: 5.6, ramp: blaze, glows: true }]);
    if (frame < 2) return;
    // Runs from 0 in frame 2 to 1 in frame 9. The early return above keeps it from being negative.
    const age = (frame - 2) / 7;
    // Frames 2 to 4 are fire, frame 5 (age 0.43) is ember, and soot starts with frame 6 (0.57),
    // which is also where the ring stops glowing.
    const cooling = age < 0.3 ? fire : age < 0.5 ? ember : soot;
    const rise = age * 5.5;
    // Stays 0 up to frame 4 and then grows to about 0.62 in the last frame.
    const dissolved = Math.max(0, age - 0.35) * 0.95;
    drawPuffs(canvas, [
      ...puffRing(
        5,
        { x: 8, y: 10.4 },
        3.6 + age * 1.6,
        { radius: 2.6, ramp: cooling, glows: age < 0.5, dissolved },
        0.2,
        0.5,
      ),
      { x: 6 - age, y: 8 - rise * 0.6, radius: 3.4, ramp: age < 0.3 ? ember : soot, dissolved },
      {
        x: 10.4 + age,
        y: 7.6 - rise * 0.7,
        radius: 3.2,
        ramp: age < 0.45 ? ember : smoke,
        dissolved,
      },
      {
        x: 8.2,
        y: 6.4 - rise * 0.6,
        radius: 3.6 - age,
        ramp: age < 0.2 ? fire : age < 0.6 ? soot : smoke,
        dissolved,
      },
    ]);
    // Lasts for frames 2 to 5, while the distance grows from 5.8 to 8.5.
    if (frame < 6) sparks(canvas, { x: 8, y: 7 }, 4 + frame * 0.9, fire);
  },
};

/** The explosion of an intercepted bomb: wide and flat, with burning pieces. */
export const samExplosion: Sheet = {
  width: 48,
  height: 38,
  frames: 9,
  // Here `age` is the progress over the whole sheet, so it is already 0.25 in frame 2, where the
  // last branch begins.
  paint(canvas, frame, age) {
    const centre = { x: 23, y: 19 };
    if (frame === 0) {
      drawPuffs(canvas, [{ ...centre, radius: 6, ramp: white }]);
      canvas.fill(10, 19, 27, 1, "#ffffff");
      canvas.fill(23, 8, 1, 23, "#ffffff");
    } else if (frame === 1) {
      drawPuffs(canvas, puffRing(9, centre, 8, { radius: 5, ramp: fire, glows: true }, 0, 0.8));
      drawPuffs(canvas, [{ ...centre, radius: 9.5, ramp: blaze, glows: true }]);
    } else {
      // The square root makes the cloud grow fast at first and then slow down: 12.5 in frame 2,
      // about 14.8 in frame 4 and 18 in frame 8.
      const spread = 7 + Math.sqrt(age) * 11;
      const dissolved = Math.max(0, age - 0.4) * 0.85;
      const hot = age < 0.35 ? fire : age < 0.6 ? ember : soot;
      drawPuffs(canvas, [
        ...puffRing(
          13,
          centre,
          spread,
          { radius: 6.2 - age * 2.2, ramp: hot, glows: age < 0.6, dissolved },
          0.3,
          0.78,
        ),
        ...puffRing(
          7,
          centre,
          spread * 0.55,
          {
            radius: 5.4 - age * 2.4,
            ramp: age < 0.3 ? blaze : age < 0.45 ? fire : age < 0.6 ? ember : smoke,
            glows: age < 0.6,
            dissolved: dissolved * 1.15,
          },
          age,
          0.78,
        ),
      ]);
      if (age < 0.8) sparks(canvas, centre, spread + 5, fire);
    }
  },
};

/**
 * The explosion of a nuclear bomb: a white flash, a ball of fire, and then a mushroom cloud that
 * rises from a ring of dust and dissolves.
 */
export const nuke: Sheet = {
  width: 60,
  height: 60,
  frames: 9,
  paint(canvas, frame) {
    const ground = { x: 30, y: 36 };
    if (frame === 0) {
      drawPuffs(canvas, [{ x: 30, y: 31, radius: 17, ramp: white }]);
      return;
    }
    if (frame === 1) {
      drawPuffs(canvas, puffRing(12, { x: 30, y: 31 }, 17, { radius: 8, ramp: fire, glows: true }));
      drawPuffs(canvas, [{ x: 30, y: 31, radius: 20, ramp: blaze, glows: true }]);
      return;
    }
    const age = (frame - 2) / 6;
    const dissolved = Math.max(0, age - 0.5) * 0.9;
    // Gives a ramp that is fire until `cool`, ember for another 0.25, and then soot. A higher
    // value keeps a part hot for longer: with 0.15 the dust ring is ember in frame 3 (age 0.17),
    // while the upper cap with 0.4 is still fire in frame 4 (0.33).
    const heat = (cool: number): Ramp => (age < cool ? fire : age < cool + 0.25 ? ember : soot);
    const capHeight = 27 - age * 13;
    const capSpread = 9 + age * 6;
    const skirt = puffRing(
      19,
      { x: 30, y: ground.y + 8 },
      14 + age * 9,
      { radius: 6.2 - age * 1.6, ramp: heat(0.15), glows: age < 0.3, dissolved },
      0.25,
      0.38,
    );
    // The dust ring is split at its centre line, so that the stem can stand inside it. Both
    // filters must use the same height, or puffs would be lost or drawn twice.
    const behind = skirt.filter(({ y }) => y < ground.y + 8);
    const inFront = skirt.filter(({ y }) => y >= ground.y + 8);
    // Seven puffs from y 43 up to the cap. Their spacing depends on `capHeight`, so the stem
    // stretches as the cap rises: about 2.7 apart at age 0 and 4.8 at age 1. They swing left and
    // right by 1.2, and the fifth one is the thickest.
    const stem: Puff[] = Array.from({ length: 7 }, (_, index) => ({
      x: 30 + (index % 2 ? 1.2 : -1.2),
      y: ground.y + 7 - (index / 6) * (ground.y + 7 - capHeight),
      radius: 6 - Math.abs(index - 4) * 0.35 - age * 1.2,
      ramp: age < 0.35 ? fire : age < 0.65 ? ember : soot,
      glows: age < 0.65,
      dissolved,
    }));
    const cap = [
      ...puffRing(
        9,
        { x: 30, y: capHeight },
        capSpread,
        { radius: 8 - age, ramp: heat(0.2), dissolved, glows: age < 0.2 },
        0,
        0.45,
      ),
      ...puffRing(
        5,
        { x: 30, y: capHeight - 3 },
        capSpread * 0.5,
        { radius: 8.4 - age, ramp: heat(0.4), dissolved, glows: age < 0.4 },
        0.4,
        0.4,
      ),
    ].sort((a, b) => a.y - b.y);
    // The list runs from back to front, with the cap last because it hides the top of the stem.
    drawPuffs(canvas, [...behind, ...stem, ...inFront, ...cap]);
  },
};
