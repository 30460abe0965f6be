/*
 * Paints each tile directly from its distance to a few shapes, without erosion or rivers. Water is
 * decided first, then the rim of the block, then the growth rings, and the first match wins. This
 * order lets the cuts run through the rim as well.
 */
import { seaTile } from "../../maps/terrainColors";
import type { Drawing } from "../craft/Drawing";
import { Noise } from "../craft/Noise";
import { type NationPlan, placeNations } from "../craft/nations";
import { box, disc, type Point, stroke } from "../craft/shapes";
import { World } from "../craft/World";

const width = 1560;
const height = 1120;

/** Cuts in the block, which are water. None divides the block, so that all land is connected. */
const cuts: readonly (readonly [Point, Point])[] = [
  [
    [205, 0],
    [232, 860],
  ],
  [
    [400, 1120],
    [372, 250],
  ],
  [
    [560, 0],
    [584, 880],
  ],
  [
    [760, 1120],
    [742, 240],
  ],
  [
    [934, 0],
    [940, 860],
  ],
  [
    [1110, 1120],
    [1130, 260],
  ],
  [
    [1340, 0],
    [1306, 870],
  ],
  [
    [0, 560],
    [150, 548],
  ],
  [
    [1560, 520],
    [1400, 540],
  ],
];
const ringCenters: readonly Point[] = [
  [330, 640],
  [880, 420],
  [1330, 700],
];

const nationPlans: readonly NationPlan[] = [
  ["Cleaver", "fr", [120, 250]],
  ["Carver", "ar", [120, 850]],
  ["Chopper", "br", [300, 420]],
  ["Brisket", "Texas", [310, 980]],
  ["Filet", "it", [480, 200]],
  ["Schnitzel", "at", [480, 760]],
  ["Sirloin", "gb", [660, 420]],
  ["Goulash", "hu", [670, 960]],
  ["Tartare", "Mongol Empire", [840, 170]],
  ["Bratwurst", "de", [850, 740]],
  ["Gyros", "gr", [1030, 440]],
  ["Bulgogi", "kr", [1030, 970]],
  ["Kebab", "tr", [1220, 180]],
  ["Jerky", "Wyoming", [1220, 740]],
  ["Biltong", "za", [1440, 300]],
  ["Haggis", "gb-sct", [1440, 860]],
];

/** A wooden chopping block with growth rings and deep cuts. */
export function drawChoppingBlock(): Drawing {
  const grain = new Noise("chopping block grain");
  const world = World.paint(width, height, (x, y) => {
    // The block leaves 40 tiles of sea on each side, as 780 - 740 and 560 - 520 are both 40.
    const block = box(x, y, width / 2, height / 2, 740, 520, 70);
    // Each cut is 18 tiles wide at its first point and 12 at its last. The largest value is
    // positive if the tile lies in at least one cut.
    const cut = Math.max(...cuts.map(([from, to]) => stroke(x, y, from, to, 9, 6)));
    const hole = disc(x, y, 1462, 108, 17);
    if (block <= 0 || cut > 0 || hole > 0) {
      return seaTile;
    }
    if (block < 26) {
      return block < 6 ? 20 : 15;
    }
    const wobble = 1 + 0.1 * grain.layers(x / 260, y / 260, 3);
    // Only the nearest centre counts, so rings of different centres meet between them instead of
    // crossing. The wobble stretches the distance, which keeps the rings from being perfect
    // circles.
    const ring = Math.min(...ringCenters.map(([hx, hy]) => Math.hypot(x - hx, y - hy))) * wobble;
    const year = Math.floor(ring / 19);
    const late = ring / 19 - year;
    // Depends on the ring alone, so that a whole ring is lighter or darker than its neighbours.
    const yearOffset = 3 * grain.at(year * 3.7, 0.5);
    // Without an offset, a distance of 50 is 0.63 into ring 2 and gives 4 + 1.89, rounded to 6. At
    // 53 it is 0.79 into the ring, past 0.72, and gives 11.
    return ring < 12 ? 17 : Math.round(Math.max(0, 4 + yearOffset + (late > 0.72 ? 7 : 3 * late)));
  });
  return { world, nations: placeNations(world, nationPlans) };
}
