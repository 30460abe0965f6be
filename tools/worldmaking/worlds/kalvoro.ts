/*
 * Draws two fortress maps, one a pure star and one in the outline of France. Both paint each tile
 * by measuring how far it lies inside or outside nested walls and stopping at the first zone that
 * matches, so the order of the tests decides what covers what. Both also fold the offset from a
 * fort's centre into one eighth of a circle, which `star` needs.
 */
import type { ManifestNation } from "../../../src/protocol/match/terrain";
import { lakeTile, seaTile } from "../../maps/terrainColors";
import type { Drawing } from "../craft/Drawing";
import { signedDistance } from "../craft/distance";
import { type NationPlan, placeNations } from "../craft/nations";
import { ringsOf } from "../craft/outlines";
import { filled, type Point, stroke } from "../craft/shapes";
import { World } from "../craft/World";
import france from "../data/france.json";

/**
 * The distance to the border of a star with eight points, positive inside. The place (`a`, `b`)
 * is in the first eighth of the circle, with one point of the star at `b = 0`, the next at `b = a`.
 */
function star(a: number, b: number, outerRadius: number, innerRadius: number): number {
  const halfway = Math.PI / 8;
  const isAhead = Math.atan2(b, a) < halfway;
  // Mirrors the second half of the eighth onto the first, so that one straight edge, from the tip
  // at (outerRadius, 0) to the notch at (nx, ny), is enough for all sixteen sides.
  const [u, v] = isAhead ? [a, b] : [(a + b) / Math.SQRT2, (a - b) / Math.SQRT2];
  const [nx, ny] = [innerRadius * Math.cos(halfway), innerRadius * Math.sin(halfway)];
  return ((outerRadius - u) * ny - v * (outerRadius - nx)) / Math.hypot(outerRadius - nx, ny);
}

const size = 1480;
const middle = (size - 1) / 2;

/** From the centre outwards: citadel, moat, city with a wall, moat, outworks, moat, outer slope. */
function fortressTile(x: number, y: number): number {
  const a = Math.max(Math.abs(x - middle), Math.abs(y - middle));
  const b = Math.min(Math.abs(x - middle), Math.abs(y - middle));
  const reach = Math.hypot(a, b);
  // Eight causeways, about 30 tiles wide. Near a diagonal, a − b is √2 times the distance from it,
  // so 21 means about 15 tiles to each side.
  const onCauseway = b < 15 || a - b < 21;

  const citadel = star(a, b, 200, 140);
  if (citadel > 0) {
    return reach < 34 ? lakeTile : citadel < 16 ? 16 : 3 + Math.floor(citadel / 24);
  }
  // Causeway tiles pass this moat by and get their magnitude from the city below.
  if (citadel > -20 && !onCauseway) {
    return seaTile;
  }
  const wall = star(a, b, 560, 330);
  if (wall > 0) {
    const tower = Math.min(Math.hypot(a - 470, b), Math.hypot(a - 332, b - 332));
    return wall < 9 ? 22 : wall < 26 ? 14 : tower < 30 ? 18 : Math.min(8, Math.floor(wall / 26));
  }
  // The first radius is the smaller one here, so the points of this star stand at 640, halfway
  // between the bastions.
  const ravelin = star(a, b, 430, 640);
  if (wall > -24) {
    return onCauseway && reach < 620 ? 10 : seaTile;
  }
  const glacis = reach - 640;
  if (ravelin > 0 && glacis < -22) {
    return ravelin < 8 || wall > -34 ? 13 : 5;
  }
  // A channel along the line halfway between two bastions. It is tested after the ravelin, so it
  // cuts the outer slope but not the outworks.
  const isSeaGate = Math.abs(b * Math.cos(Math.PI / 8) - a * Math.sin(Math.PI / 8)) < 17;
  if (isSeaGate) {
    return seaTile;
  }
  if (glacis < 0 && !(onCauseway && reach > 540)) {
    return seaTile;
  }
  // The slope falls from 12 at 640 tiles from the centre to 0 at 724. With a glacis of 30 it is 12
  // − 4 = 8.
  return glacis > 86 ? seaTile : Math.max(0, 12 - Math.floor(Math.max(glacis, 0) / 7));
}

const compass = [
  "East",
  "Southeast",
  "South",
  "Southwest",
  "West",
  "Northwest",
  "North",
  "Northeast",
];
const flags = ["venice", "mt", "Habsburg Austria", "es", "pt", "nl", "se", "Ottoman Empire"];

/** A fortress in the shape of a star, with eight equal bastions. */
export function drawKalvoro(): Drawing {
  // Turns count eighths of a circle from the east, clockwise because y grows downwards. `compass`
  // and `flags` must keep the same order.
  const on = (reach: number, turn: number): [number, number] => {
    const angle = (turn * Math.PI) / 4;
    return [
      Math.round(middle + reach * Math.cos(angle)),
      Math.round(middle + reach * Math.sin(angle)),
    ];
  };
  // The nation of the citadel stands 95 tiles south of the centre, since the centre itself is a
  // lake.
  const nations: ManifestNation[] = [
    { name: "Kalvoro Citadel", flag: "Holy Roman Empire", coordinates: on(95, 2) },
    ...compass.map(
      (side, i): ManifestNation => ({
        name: `${side} Bastion`,
        flag: flags[i],
        coordinates: on(390, i),
      }),
    ),
    ...["Dawn", "Noon", "Dusk", "Midnight"].map(
      (hour, i): ManifestNation => ({
        name: `${hour} Gate`,
        flag: flags[2 * i],
        coordinates: on(683, 2 * i),
      }),
    ),
  ];
  return { world: World.paint(size, size, fortressTile), nations };
}

const scale = 135;
const flattening = Math.cos((46.6 * Math.PI) / 180);

/** The position on the map of a real place in France. */
function inFrance(latitude: number, longitude: number): Point {
  // The cosine of 46.6° shortens a degree of longitude to its true proportion at that latitude.
  // The place at 48.5, 2.4 comes to about (737, 408).
  return [60 + (longitude + 4.9) * scale * flattening, 50 + (51.15 - latitude) * scale];
}

const nationPlans: readonly NationPlan[] = [
  ["Paris", "paris", inFrance(48.5, 2.4)],
  ["Brittany", "brittany", inFrance(48.2, -2.8)],
  ["Normandy", "normandy", inFrance(49, 0.2)],
  ["Flanders", "Flanders", inFrance(50.1, 2.6)],
  ["Lorraine", "Holy Roman Empire", inFrance(48.7, 6)],
  ["Burgundy", "burgundy", inFrance(47.2, 4.6)],
  ["Aquitaine", "aquitaine", inFrance(44.8, -0.3)],
  ["Armagnac", "armagnac", inFrance(43.7, 0.4)],
  ["Occitania", "1_Occitania", inFrance(43.8, 2.4)],
  ["Provence", "provence", inFrance(43.8, 5.8)],
  ["Savoy", "ch", inFrance(45.6, 6.2)],
  ["Auvergne", "fr", inFrance(45.5, 3)],
  ["Anjou", "1_Franks", inFrance(47.2, -0.6)],
  ["Berry", "antipope", inFrance(46.7, 1.8)],
  ["Corsica", "Corsica", inFrance(42.2, 9.1)],
];

/** France as a fortress. Walls and moats follow its border, and smaller fortresses stand inside. */
export function drawKalvoroFrance(): Drawing {
  const [width, height] = [1460, 1420];
  const outlines = ringsOf(france).map((ring) => ring.map(([lon, lat]) => inFrance(lat, lon)));
  const border = signedDistance(width, height, filled(width, height, outlines));
  const forts = [
    inFrance(48.5, 2.4),
    inFrance(45.7, 4.5),
    inFrance(44.9, 0.3),
    inFrance(47.6, -0.9),
    inFrance(47.4, 5.4),
  ];
  const heart = inFrance(46.7, 2.3);
  // Six roads, 60° apart, run out from the heart and stay land where they cross the two great
  // moats.
  const roads = Array.from({ length: 6 }, (_, i): Point => {
    const angle = ((i + 0.5) * Math.PI) / 3;
    return [heart[0] + 900 * Math.cos(angle), heart[1] + 900 * Math.sin(angle)];
  });

  const world = World.paint(width, height, (x, y) => {
    const inland = border.values[y * width + x];
    if (inland <= 0) {
      return seaTile;
    }
    const onRoad = roads.some((end) => stroke(x, y, heart, end, 16) > 0);
    for (const [fx, fy] of forts) {
      const a = Math.max(Math.abs(x - fx), Math.abs(y - fy));
      const b = Math.min(Math.abs(x - fx), Math.abs(y - fy));
      const wall = star(a, b, 92, 62);
      // A fort and its own moat claim their tiles before the great moats are tested, so those stop
      // at a fort.
      if (wall > -14) {
        return wall > 0 ? (wall < 6 ? 22 : wall < 14 ? 13 : 3) : b < 9 ? 8 : seaTile;
      }
    }
    for (const moat of [80, 172]) {
      if (Math.abs(inland - moat) < 9 && !onRoad) {
        return seaTile;
      }
    }
    if (inland < 10) {
      return 21;
    }
    // Magnitudes start again from 0 every 92 tiles, the spacing of the two moats: 60 tiles inland
    // gives 6, and 100 gives 0.
    return inland < 22 ? 14 : Math.min(9, Math.floor((inland % 92) / 10));
  }).withoutSpecks(200, 60);
  return { world, nations: placeNations(world, nationPlans) };
}
