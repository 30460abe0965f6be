/*
 * Paints the map tile by tile with a formula, without noise or growWorld. tileAt folds each
 * position into one eighth of the square, then tests for sea, frame, braces and planks from the
 * outside inwards.
 */
import type { ManifestNation } from "../../../src/protocol/match/terrain";
import { seaTile } from "../../maps/terrainColors";
import type { Drawing } from "../craft/Drawing";
import { World } from "../craft/World";

const size = 1080;
const middle = (size - 1) / 2;
const edge = 500;
const frame = 92;

/** A wooden box from above: planks in a frame, two diagonal braces, and nails in the corners. */
function tileAt(x: number, y: number): number {
  // Since a is the larger distance and b the smaller, mirrored positions and quarter turns get the
  // same tile.
  const a = Math.max(Math.abs(x - middle), Math.abs(y - middle));
  const b = Math.min(Math.abs(x - middle), Math.abs(y - middle));
  if (a > edge) {
    return seaTile;
  }
  if (a > edge - frame) {
    const nail = Math.hypot(edge - frame / 2 - a, edge - frame / 2 - b);
    const joint = Math.abs(a - b) < 2 || a < edge - frame + 4 || a > edge - 5;
    return nail < 17 ? 26 : joint ? 19 : 12 + Math.floor(((edge - a) % 31) / 10);
  }
  // The distance from the nearest diagonal, because a is never less than b.
  const brace = (a - b) / Math.SQRT2;
  if (brace < 34) {
    return brace > 30 ? 18 : 11 + Math.floor((brace % 14) / 7);
  }
  // Six planks of 68 fit into the 408 inside the frame. With a = 100.5 and b = 0.5, plank is 35.5
  // and the tile is 1 + 2 + 1 = 4.
  const plank = (edge - frame - a) % 68;
  return plank < 4 ? 9 : 1 + (Math.floor(a / 68 + 0.5) % 2) * 2 + (plank > 34 ? 1 : 0);
}

const nationPlaces: readonly (readonly [name: string, flag: string, x: number, y: number])[] = [
  ["Lid", "us", 0, -300],
  ["Base", "au", 0, 300],
  ["Left Side", "ca", -300, 0],
  ["Right Side", "jp", 300, 0],
  ["Cat", "at", -170, -170],
  ["No Cat", "ch", 170, -170],
  ["Surprise", "fr", -170, 170],
  ["Packing Foam", "de", 170, 170],
  ["This Way Up", "gb", -410, -410],
  ["Fragile", "it", 410, -410],
  ["Do Not Drop", "es", -410, 410],
  ["Open Here", "br", 410, 410],
];

/** One flat square of land, which looks the same from every side. */
export function drawTheBox(): Drawing {
  const nations = nationPlaces.map(
    ([name, flag, x, y]): ManifestNation => ({
      name,
      flag,
      coordinates: [Math.round(middle + x), Math.round(middle + y)],
    }),
  );
  return { world: World.paint(size, size, tileAt), nations };
}
