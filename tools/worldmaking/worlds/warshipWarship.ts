/*
 * Paints warships directly as tiles, without growing terrain. For each position, the lower half of
 * the map is turned onto the upper one, and the ships of the fleet are tried in order until one
 * covers it; otherwise the tile is sea. The nations are turned by the same formula, so they match
 * both fleets.
 */
import type { ManifestNation } from "../../../src/protocol/match/terrain";
import { seaTile } from "../../maps/terrainColors";
import type { Drawing } from "../craft/Drawing";
import { box, disc, smoothStep, stroke } from "../craft/shapes";
import { World } from "../craft/World";

const width = 1800;
const height = 1200;

interface Ship {
  x: number;
  y: number;
  length: number;
  beam: number;
  /** The positions of the gun turrets, from -1 at the stern to 1 at the bow. */
  turrets: readonly number[];
}

/** One of two equal fleets. The other one is rotated by 180 degrees around the map's middle. */
const fleet: readonly Ship[] = [
  { x: 900, y: 300, length: 1560, beam: 300, turrets: [-0.62, -0.42, 0.36, 0.56] },
  { x: 420, y: 66, length: 430, beam: 84, turrets: [-0.5, 0.45] },
  { x: 1280, y: 66, length: 430, beam: 84, turrets: [-0.5, 0.45] },
  { x: 560, y: 526, length: 470, beam: 92, turrets: [-0.5, 0.45] },
];

/** The magnitude of a ship's deck, or undefined beside the ship. The ship points to the right. */
function deckAt({ length, beam, turrets }: Ship, dx: number, dy: number): number | undefined {
  const along = dx / (length / 2);
  const across = Math.abs(dy);
  // This must come before the rounding: beyond the stern, the root of a negative number would be
  // NaN, which would pass the hull test below as if it were deck.
  if (Math.abs(along) >= 1) {
    return undefined;
  }
  const bow = 1 - Math.max(0, (along - 0.1) / 0.9) ** 2.1;
  const stern = 1 - 0.35 * Math.max(0, (-along - 0.55) / 0.45) ** 2;
  const rounding = Math.sqrt(Math.min(1, (1 + along) / 0.06));
  // The room left to the ship's side, measured across the ship. With along = 0.55 and a beam of
  // 300, bow is about 0.77 and half the width is 115.
  const hull = (beam / 2) * Math.min(bow, stern) * rounding - across;
  if (hull <= 0) {
    return undefined;
  }
  const size = beam / 300;
  for (const turret of turrets) {
    const from = (turret * length) / 2;
    const facing = turret > 0 ? 1 : -1;
    const house = disc(dx, across, from, 0, 54 * size);
    // Since across has no sign, one stroke gives two barrels. Multiplying by facing turns those
    // behind the middle towards the stern.
    const barrel = stroke(
      dx * facing,
      across,
      [from * facing + 30 * size, 20 * size],
      [from * facing + 138 * size, 20 * size],
      Math.max(7 * size, 3),
    );
    if (house > 0 || barrel > 0) {
      return house > 8 * size ? 24 : 20;
    }
  }
  const bridge = box(dx, across, -10 * size, 0, 170 * size, 66 * size, 26 * size);
  if (bridge > 0) {
    const funnel = Math.min(
      Math.hypot(dx + 100 * size, across),
      Math.hypot(dx + 10 * size, across),
    );
    const mast = Math.hypot(dx - 90 * size, across);
    return funnel < 30 * size ? 28 : mast < 40 * size ? 22 : 15;
  }
  if (hull < 10 * size + 2) {
    return 12;
  }
  // Planks are 9 tiles wide and alternate between 1 and 3, with 1 more towards the bow and stern.
  return 1 + (Math.floor(across / 9) % 2) * 2 + Math.floor(2 * smoothStep(Math.abs(along), 0.2, 1));
}

function tileAt(x: number, y: number): number {
  const isFirst = y < height / 2;
  // The ships of the fleet must stay above y = 600, or their lower part would be cut off.
  const [px, py] = isFirst ? [x, y] : [width - 1 - x, height - 1 - y];
  for (const ship of fleet) {
    const deck = deckAt(ship, px - ship.x, py - ship.y);
    if (deck !== undefined) {
      return deck;
    }
  }
  return seaTile;
}

const nationPlaces = [
  ["Bow", 1330, 300],
  ["Stern", 260, 300],
  ["Port Battery", 1060, 230],
  ["Starboard Battery", 740, 370],
] as const;

/** Two equal fleets of warships, which are the land of this map. */
export function drawWarshipWarship(): Drawing {
  const nations = nationPlaces.flatMap(([name, x, y]): ManifestNation[] => [
    { name: `Dauntless ${name}`, flag: "gb", coordinates: [x, y] },
    { name: `Relentless ${name}`, flag: "fr", coordinates: [width - 1 - x, height - 1 - y] },
  ]);
  return { world: World.paint(width, height, tileAt), nations };
}
