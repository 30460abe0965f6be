/*
 * Paints a square clover map and places three nations on each leaf. World.paint takes its tiles
 * from tileAt, which folds a position into one eighth of the square, measures it with leaf and
 * picks a shade from the result. The stem alone is tested with the unfolded position, so it
 * appears once and not four times.
 */
import type { ManifestNation } from "../../../src/protocol/match/terrain";
import { lakeTile, seaTile } from "../../maps/terrainColors";
import type { Drawing } from "../craft/Drawing";
import { curve, disc, type Point, path, smoothUnion, stroke } from "../craft/shapes";
import { World } from "../craft/World";

const size = 1400;
const middle = (size - 1) / 2;

const stem = curve([
  [middle + 40, middle + 40],
  [middle + 230, middle + 390],
  [middle + 400, middle + 640],
]);

/** The distance to the border of a leaf, positive inside. `a` grows from the stem to the tip. */
function leaf(a: number, b: number): number {
  const lobe = disc(a, Math.abs(b), 415, 138, 196);
  const blade = stroke(a, Math.abs(b), [40, 0], [330, 92], 14, 168);
  return smoothUnion(lobe, blade, 30);
}

/** Draws half a leaf and mirrors it to all others, so that all nations start with equal land. */
function tileAt(x: number, y: number): number {
  const a = Math.max(Math.abs(x - middle), Math.abs(y - middle));
  const b = Math.min(Math.abs(x - middle), Math.abs(y - middle));
  const reach = Math.hypot(a, b);
  // The disc of 62 tiles around the middle joins the leaves where they are narrowest.
  const land = Math.max(leaf(a, b), 62 - reach);
  if (land <= 0) {
    return path(x, y, stem, 17, 26) > 0 ? 11 : seaTile;
  }
  if (reach < 20) {
    return lakeTile;
  }
  const isRib = b < 5 + a / 80 && a < 440;
  // Veins lie where a - 1.15 * b is 37 past a multiple of 74. For a = 200 and b = 100, 85 leaves
  // 11, so the nearest vein is 26 away.
  const vein = Math.abs(((a - 1.15 * b) % 74) - 37);
  if (isRib || (vein < 4 && land > 26)) {
    return isRib ? 16 : 12;
  }
  const chevron = Math.abs(b - 0.42 * a - 30);
  if (chevron < 20 && a > 150 && a < 400) {
    return 9;
  }
  return land < 9 ? 13 : Math.floor(Math.min(8, 2 + land / 26 + vein / 22));
}

const nationNames = [
  ["Skill", "ie"],
  ["Nerve", "gb"],
  ["Wit", "fr"],
] as const;
const leaves = ["North", "East", "South", "West"] as const;

/** A clover with four leaves. */
export function drawMoreThanLuck(): Drawing {
  const places: Point[] = [
    [500, -170],
    [500, 170],
    [290, 60],
  ];
  const nations = leaves.flatMap((side, i) =>
    nationNames.map(([name, flag], home): ManifestNation => {
      const [along, across] = places[home];
      // Each row is the one before it turned by 90 degrees, in the order of `leaves`. North Skill,
      // [500, -170], gets the offset [-170, -500] and lands at [530, 200].
      const [dx, dy] = [
        [across, -along],
        [along, across],
        [-across, along],
        [-along, -across],
      ][i];
      return {
        name: `${side} ${name}`,
        flag,
        coordinates: [Math.round(middle + dx!), Math.round(middle + dy!)],
      };
    }),
  );
  return { world: World.paint(size, size, tileAt), nations };
}
