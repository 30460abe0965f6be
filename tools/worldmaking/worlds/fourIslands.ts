/*
 * Draws a square map with one island in each quarter. The four outlines are merged into one height
 * field, and each quarter then gets its own sea level, picked so that equally many tiles rise
 * above it. The levels, the lakes and the uplift go to growWorld, and the nations are placed on
 * the world it returns.
 */
import { Coastline } from "../craft/Coastline";
import type { Drawing } from "../craft/Drawing";
import { Field } from "../craft/Field";
import { Noise } from "../craft/Noise";
import { type NationPlan, placeNations } from "../craft/nations";
import { growWorld } from "../craft/natural";
import { disc, ellipse, path, smoothUnion, subtract } from "../craft/shapes";

const size = 1480;
const islandTiles = 225_000;

const nationPlans: readonly NationPlan[] = [
  ["Hornbay", "pt", [250, 330]],
  ["Emberholm", "is", [420, 180]],
  ["Cinderlee", "Hawaii", [560, 420]],
  ["Ashcombe", "nz", [200, 560]],
  ["Fjordmark", "no", [1200, 250]],
  ["Skerrivore", "gb-sct", [1020, 200]],
  ["Norrin", "fo", [1270, 540]],
  ["Tarnwick", "gb-wls", [1050, 430]],
  ["Mereland", "fi", [1030, 970]],
  ["Lakeside", "ca", [1260, 960]],
  ["Orchard", "fr", [1240, 1230]],
  ["Barleyford", "pl", [980, 1220]],
  ["Twinpeak", "ch", [240, 1010]],
  ["Longbarrow", "ie", [480, 1010]],
  ["Saddleback", "np", [420, 1250]],
  ["Palmshore", "fj", [200, 1250]],
];

/**
 * Four islands of almost exactly the same size: a volcano with a flooded crater, one with
 * fjords, one with lakes and one with two peaks.
 */
export function drawFourIslands(): Drawing {
  const shore = new Coastline("four islands", 34, 42, 130);
  const ranges = new Noise("four islands ranges");
  const volcano = (x: number, y: number) =>
    subtract(
      disc(x, y, 370, 370, 290),
      Math.max(
        disc(x, y, 395, 400, 100),
        path(
          x,
          y,
          [
            [395, 400],
            [740, 680],
          ],
          30,
          80,
        ),
      ),
    );
  // Each inlet starts in the sea, more than 300 tiles from the middle of the island, and ends
  // inside the ellipse, so the fjords are open to the sea.
  const inlets = [
    [
      [780, 300],
      [1110, 330],
    ],
    [
      [1130, 740],
      [1160, 410],
    ],
    [
      [1480, 330],
      [1230, 300],
    ],
    [
      [1010, 20],
      [1080, 190],
    ],
  ] as const;
  const fjords = (x: number, y: number) =>
    subtract(
      ellipse(x, y, 1120, 360, 300, 270, 30),
      Math.max(...inlets.map((inlet) => path(x, y, inlet, 38, 9))),
    );
  const lakeland = (x: number, y: number) => ellipse(x, y, 1110, 1110, 290, 250, -24);
  const peaks = (x: number, y: number) =>
    smoothUnion(disc(x, y, 250, 1100, 200), ellipse(x, y, 480, 1150, 185, 215, 25), 40);

  const shape = Field.draw(size, size, (x, y) => {
    const [wx, wy] = shore.warped(x, y);
    const land = Math.max(volcano(wx, wy), fjords(wx, wy), lakeland(wx, wy), peaks(wx, wy));
    return land + 0.8 * shore.detail(x, y);
  });
  const quarter = (x: number, y: number) => (x < size / 2 ? 0 : 1) + (y < size / 2 ? 0 : 2);
  const seaLevels = [0, 1, 2, 3].map((wanted) => {
    const part = shape.values.filter(
      (_, tile) => quarter(tile % size, Math.floor(tile / size)) === wanted,
    );
    // After the ascending sort, the highest 225,000 of a quarter's 547,600 values start at index
    // 322,600. The value there becomes the sea level, so the shape of an island doesn't change its
    // area. Without a comparator the order is numeric only in a typed array.
    return part.sort()[part.length - islandTiles];
  });

  const world = growWorld({
    width: size,
    height: size,
    seed: "four islands",
    coast: (x, y) => shape.at(x, y) - seaLevels[quarter(x, y)],
    lakes: (x, y) => {
      // Scaling up before the warp and down after it makes the ripples of the lake shores 1.4
      // times finer than those of the coast.
      const [wx, wy] = shore.warped(1.4 * x, 1.4 * y);
      const [lx, ly] = [wx / 1.4, wy / 1.4];
      return Math.max(
        ellipse(lx, ly, 1130, 1090, 62, 34, 30),
        ellipse(lx, ly, 1010, 1090, 30, 22, 80),
        ellipse(lx, ly, 1200, 1160, 34, 20, -20),
      );
    },
    uplift: (x, y) => {
      // A ring, highest 140 tiles from the middle of the crater and gone 90 tiles to either side.
      // At a distance of 185 it is 1 − 45 / 90 = 0.5.
      const crater = 1 - Math.min(1, Math.abs(Math.hypot(x - 395, y - 400) - 140) / 90);
      const twins = Math.max(disc(x, y, 250, 1110, 110), disc(x, y, 480, 1150, 110), 0) / 80;
      // Only the quarter with the fjords gets this, which raises its ridges from 0.4 to 1.1.
      const north = y < 740 && x > 740 ? 0.7 : 0;
      return 0.05 + 1.3 * crater + twins + (0.4 + north) * ranges.ridges(x / 170, y / 170, 3) ** 2;
    },
  });
  return { world, nations: placeNations(world, nationPlans) };
}
